#pragma once

#include "client/characters/base/ActorTypes.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/model.pb.h"
#include "schema/protocol/fashion.pb.h"

namespace Ombrin::Common {

// What a fashion is worn as. The numbers are fixed: the server and the configuration use them.
enum class EFashionPosType { EFashionPos_Weapon, EFashionPos_Dress, EFashionPos_Max };

using Fashions = google::protobuf::RepeatedPtrField<PBProto::PBFashionShowData>;

// What a worn fashion means for a model. An unknown one is no part of it, and has no names.
class FashionShowExtend {
    using Worn = PBProto::PBFashionShowData;

public:
    static EFashionPosType GetFashionViewPos(const Worn& fashion);
    // EActorElement_Count for what is no part.
    static EActorElementType GetActorElementType(const Worn& fashion);
    // For an occupation; none when the fashion does not suit it.
    static const Config::CfgFashionModelInfo* GetConfFashionModuelInfo(std::int32_t fashionId, std::int32_t occ);
    static const Config::CfgModelSheet* GetModelInfo(std::int32_t fashionId, std::int32_t occ);
    // Weak devices get the simpler mesh in any case.
    static std::string GetMeshName(const Worn& fashion, std::int32_t occ, bool use_high);
    static std::string GetMatName(const Worn& fashion, std::int32_t occ, int mat_type);
    // A set of effects that comes along; 0 for none.
    static std::int32_t GetAttachFxID(const Worn& fashion, std::int32_t occ);

    // As the protocol shows it; none for one that the configuration doesn't know.
    static std::optional<Worn> GetPbFashionView(std::int32_t fashionId);
    // What a new role wears.
    static Fashions GetDefaultFashions();
};

}
