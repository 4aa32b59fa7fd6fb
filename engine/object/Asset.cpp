/*
 * Walks and copies an asset by the field list of its dynamic type, so that derived types needn't
 * override either method. A type that Types doesn't know names no assets and gives no copy.
 */
#include "engine/object/Asset.h"

#include "engine/object/TypeInfo.h"

namespace engine {

void Asset::VisitAssets(const AssetVisitor& visit) const {
    if (const TypeInfo* const type = Types::Find(typeid(*this)))
        VisitFieldAssets(*type->fields, static_cast<const Mortal*>(this), visit);
}

std::unique_ptr<Asset> Asset::MakeCopy() const {
    const TypeInfo* const type = Types::Find(typeid(*this));
    if (!type || !type->make)
        return nullptr;
    std::unique_ptr<Asset> copy(static_cast<Asset*>(type->make().release()));
    CopyFields(*type->fields, static_cast<Mortal*>(copy.get()), static_cast<const Mortal*>(this));
    return copy;
}

}
