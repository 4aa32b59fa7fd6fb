#pragma once

#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <google/protobuf/text_format.h>

// A world with entities that a test announces as the server would, on an empty plain. It knows a wolf (creature 2) that
// can be fought, and whatever else the test adds. The scripts' side is written down in `lua`.
class EntityWorld : public FigureWorld {
public:
    static constexpr std::int32_t User = 16777300, Wolf = 2;

    EntityWorld();

    // Records of the configuration, as texts.
    template <class T>
    void AddSheet(const std::string& fields) {
        const T record = Parsed<T>(fields);
        AddSheet(record.id(), record);
    }
    template <class T>
    void SetConfig(const std::string& name, const std::string& fields) {
        SetConfig(name, Parsed<T>(fields));
    }

    // From the fields of its record; it stands at (0, 0, 0) when these say nothing else.
    template <class T = Ombrin::BaseEntity>
    T* Announce(std::int32_t id, Ombrin::EEntityType type, const std::string& fields = {}) {
        return dynamic_cast<T*>(Add(id, type, fields));
    }
    Ombrin::NPCEntity* AnnounceWolf(std::int32_t id, const std::string& fields = {});
    // With role 7, unless the fields say whose he is. He has no body, for nobody knows what he wears.
    Ombrin::UserEntity* AnnounceUser(const std::string& fields = {});
    // In a robe.
    Ombrin::UserEntity* AnnounceDressedUser(const std::string& fields = {});

    // Another scene comes, empty but for the plain: one with these fields.
    void Enter(const std::string& scene);
    // Frames as the client makes them.
    void Pass(double seconds, double frame = 0.05);

    Ombrin::EntityManager& entities() { return Ombrin::EntityManager::GetInstance(); }
    Ombrin::LuaCallRecorder& lua() { return *m_lua; }

private:
    template <class T>
    static T Parsed(const std::string& fields) {
        T record;
        if (!google::protobuf::TextFormat::ParseFromString(fields, &record))
            throw std::runtime_error("no " + T::descriptor()->full_name() + ": " + fields);
        return record;
    }
    void AddSheet(std::int32_t id, const google::protobuf::Message& record);
    void SetConfig(const std::string& name, const google::protobuf::Message& record);
    Ombrin::BaseEntity* Add(std::int32_t id, Ombrin::EEntityType type, const std::string& fields);

    std::vector<std::pair<std::int32_t, std::unique_ptr<google::protobuf::Message>>> m_sheets;
    std::map<std::string, std::unique_ptr<google::protobuf::Message>> m_configs;
    std::unique_ptr<Ombrin::LuaCallRecorder> m_lua;
};
