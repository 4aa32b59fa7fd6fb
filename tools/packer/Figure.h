#pragma once

#include "tools/packer/Convert.h"

enum class FigureKind {
    // With its bones, and an animator.
    Whole,
    // What a figure wears: renderers alone, which are hung on the bones of the wearer by name.
    Part,
};

// Makes an object tree out of a model that bones carry: a description that is called like the file, and the meshes that
// it shows. A material is the file of the package that is called like the model's own, where there is one.
std::vector<engine::PackageContent> ReadFigure(const ModelFile& model, FigureKind kind);
