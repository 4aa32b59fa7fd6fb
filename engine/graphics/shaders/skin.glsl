// Bones carry the corners of a skinned mesh. Each corner has the numbers of up to four in Uv2, and their parts in Uv3.
#ifdef SKINNED
// Of up to 70 bones: the three rows that take a corner from the mesh's rest to its place in the object.
uniform vec4 _Bones[210];
vec4 BoneRow(int row) {
    ivec4 at = ivec4(Uv2) * 3 + row;
    return _Bones[at.x] * Uv3.x + _Bones[at.y] * Uv3.y + _Bones[at.z] * Uv3.z + _Bones[at.w] * Uv3.w;
}
vec4 Carried(vec4 corner) {
    return vec4(dot(BoneRow(0), corner), dot(BoneRow(1), corner), dot(BoneRow(2), corner), corner.w);
}
#else
vec4 Carried(vec4 corner) { return corner; }
#endif
