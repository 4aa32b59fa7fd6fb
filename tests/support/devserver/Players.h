/*
 * Gives tests of the game world a small set of accounts and scenes, and players who call its
 * handlers directly. A Player logs in, joins and enters in its constructor, each request using
 * what the previous answer gave. Notices arrive through the callbacks of its guest and are kept
 * until Forget. The world has to outlive the player, whose destructor still calls Leave.
 */
#pragma once

#include "devserver/game/GameWorld.h"

// Three accounts, and two scenes without anybody.
inline DevServer::World MakeWorld() {
    DevServer::World world;
    for (const char* name : {"ann", "bob", "eve"}) {
        DevServer::Account& account = *world.add_account();
        account.set_name(name);
        account.set_password("123456");
        // The size already includes the new account, so ann, bob and eve get the roles 1, 2 and 3.
        account.add_role()->set_role_id(world.account_size());
    }
    DevServer::Scene& scene = *world.add_scene();
    scene.set_id(1);
    scene.set_players_a_line(2);
    scene.mutable_start()->set_x(1);
    world.add_scene()->set_id(2);
    return world;
}

// Somebody who plays without a connection, and remembers all that he is told.
class Player {
public:
    Player(GameWorld& world, const char* account) : m_world(world) {
        // The callbacks are set before the login, so that notices sent during it are kept, too.
        // They hold this, so a Player has to stay where it was made.
        guest.tell = [this](std::int32_t, const google::protobuf::Message& notice) {
            // The notice is lent for the call, so it is copied into a new message of its own type.
            m_told.emplace_back(notice.New())->CopyFrom(notice);
        };
        guest.sendAway = [this](int) { m_world.Leave(guest); };
        PBProto::PBMsgLoginDataRequest login;
        login.set_user_name(account);
        login.set_password("123456");
        PBProto::PBMsgAddInGameRequest join;
        // Takes the first role of the account, so there has to be one.
        join.set_role_id(world.OnLogin(guest, login).acc_role_list().acc_role(0).role_id());
        const PBProto::PBMsgAddInGameResponse session = world.OnJoin(guest, join);
        PBProto::PBMsgEnterGameSceneRequest enter;
        enter.set_role_id(session.role_id());
        enter.set_scene_session_id(session.scene_session_id());
        entry = world.OnEnter(guest, enter);
    }
    ~Player() { m_world.Leave(guest); }

    // Needs a guest who is in a scene, as the pointer is followed unchecked.
    const Being& Self() const { return *guest.being(); }
    void MoveTo(float x, float z) {
        PBProto::PBMsgSceneEntityMoveReport report;
        report.set_entity_id(guest.entityId);
        report.mutable_pos()->set_x(x);
        report.mutable_pos()->set_z(z);
        m_world.OnMove(guest, report);
    }
    int UseSkill(std::int32_t skill, std::int32_t target) {
        PBProto::PBMsgUseSkillRequest request;
        request.set_skill_id(skill);
        request.set_target_id(target);
        return m_world.OnUseSkill(guest, request).return_code();
    }
    int PickUp(std::int32_t thing) {
        PBProto::PBMsgScenePickItemRequest request;
        request.set_entity_id(thing);
        return m_world.OnPickUp(guest, request).retcode();
    }

    template <class Notice>
    std::vector<Notice> Told() const {
        std::vector<Notice> told;
        // Picks the notices of one type in the order in which they came, and skips the others.
        for (const auto& notice : m_told) {
            if (const auto* const one = dynamic_cast<const Notice*>(notice.get()))
                told.push_back(*one);
        }
        return told;
    }
    void Forget() { m_told.clear(); }

    Guest guest;
    PBProto::PBMsgEnterGameSceneResponse entry;

private:
    GameWorld& m_world;
    std::vector<std::unique_ptr<google::protobuf::Message>> m_told;
};
