#pragma once

namespace engine {

// What packages can hold of this folder:
//
//     .png .jpg     a Texture2D that repeats and has mip maps
//     .mesh         a Mesh
//     .shader       a Shader, which Shader::Find gives from then on
//     .data         a Material:
//                   {"type": "engine.Material", "fields": {"shader": "Scene/Lit", "queue": 2000, "keywords": [],
//                       "values": {"_MainTex": ":bark.png", "_Color": [1, 0.9, 0.8], "_Gloss": 20}}}
void AddGraphicsTypes();

}
