#include "tools/packer/Checker.h"

#include "engine/assets/AssetTypes.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/graphics/Material.h"
#include "engine/object/TypeInfo.h"

using namespace engine;

namespace {

// Data knows no objects.
class DataReferences : public ReferenceTable {
public:
    DataReferences(const AssetFinder& findAsset, const ObjectContent::Complaints& complain)
        : m_findAsset(findAsset), m_complain(complain) {}
    Mortal* FindAsset(std::string_view name, bool (*isMeant)(Mortal&)) override { return m_findAsset(name, isMeant); }
    void Complain(const Json& at, std::string_view reason) override { m_complain(at, reason); }

private:
    // Only references: the finder and the complaints have to outlive the table, as they do within
    // Check.
    const AssetFinder& m_findAsset;
    const ObjectContent::Complaints& m_complain;
};

// What a material says that its shader doesn't know.
void CheckMaterial(const Json& fields, const ObjectContent::Complaints& complain) {
    const std::string& name = fields["shader"].Text();
    const Ref<Shader> shader = Shader::Find(name);
    // Without a shader there is nothing to compare the values and keywords with, so this is the
    // only complaint.
    if (!shader)
        return complain(fields["shader"], Format("there is no shader \"{0}\"", name));
    for (const auto& [value, content] : fields["values"].Fields()) {
        if (!shader->Has(value))
            complain(content, Format("the shader \"{0}\" has no value \"{1}\"", name, value));
    }
    const std::vector<Property>& keywords = shader->Keywords();
    for (const Json& keyword : fields["keywords"].Items()) {
        if (std::find(keywords.begin(), keywords.end(), Property(keyword.Text())) == keywords.end())
            complain(keyword, Format("the shader \"{0}\" has no keyword \"{1}\"", name, keyword.Text()));
    }
}

// Null for an unknown type, for one that can't be made and for one that is no Asset. Ownership
// moves over only after the cast has succeeded; otherwise made still deletes the object.
std::unique_ptr<Asset> MakeData(const Json& description) {
    const TypeInfo* const type = Types::Find(description["type"].Text());
    std::unique_ptr<Mortal> made = type && type->make ? type->make() : nullptr;
    auto* const asset = dynamic_cast<Asset*>(made.get());
    if (asset)
        made.release();
    return std::unique_ptr<Asset>(asset);
}

}

void Checker::Check(const File& file, const ObjectContent::Complaints& complain) {
    const Json& description = *file.description;
    const AssetFinder findAsset = [this](std::string_view address, bool (*isMeant)(Mortal&)) {
        return FindAsset(address, isMeant);
    };
    if (!file.name.ends_with(".data")) {
        ObjectContent::Read(description, findAsset, complain);
        return;
    }
    const std::unique_ptr<Asset> data = MakeData(description);
    if (!data)
        return complain(description["type"],
                        Format("there is no data of the type \"{0}\"", description["type"].Text()));
    DataReferences references(findAsset, complain);
    // Find can't fail here, since MakeData has just made an object of this type.
    ReadFields(*Types::Find(description["type"].Text())->fields, static_cast<Mortal*>(data.get()),
               description["fields"], references);
    if (dynamic_cast<const Material*>(data.get()))
        CheckMaterial(description["fields"], complain);
}

Asset* Checker::StandIn(const File& file) {
    // The entry exists before the file is read, so one that yields nothing stays null and isn't
    // tried again.
    const auto [entry, isNew] = m_standIns.try_emplace({file.bytes.data(), std::string(file.name)});
    std::unique_ptr<Asset>& made = entry->second;
    if (!isNew)
        return made.get();
    // A name without a dot gives npos, which min turns into the length: "rock.mesh" leads to
    // ".mesh", "rock" to an empty ending instead of an exception.
    const AssetTypes::Decoder* const decode =
        AssetTypes::Find(file.name.substr(std::min(file.name.rfind('.'), file.name.size())));
    // Descriptions become objects whose fields are not read. The type is enough for isMeant, and
    // two files that name each other don't send the checker round in circles.
    Guarded(file.name, [&] {
        if (file.description && file.name.ends_with(".data"))
            made = MakeData(*file.description);
        else if (file.description)
            made = std::make_unique<ObjectTemplate>();
        else if (decode)
            made = (*decode)(std::string(file.bytes));
        else
            made = std::make_unique<BytesAsset>(std::string(file.name), std::string());
    });
    return made.get();
}

Mortal* Checker::FindAsset(std::string_view address, bool (*isMeant)(Mortal&)) {
    for (const File& file : m_find(address)) {
        Asset* const asset = StandIn(file);
        if (asset && isMeant(*asset))
            return asset;
    }
    return nullptr;
}
