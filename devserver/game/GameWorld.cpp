/*
 * Answers what clients ask and keeps what outlasts their connections: accounts with their roles,
 * progress by role, sessions, and lines, which are running copies of a scene. Login gives the
 * guest an account, joining opens a session for one of its roles, and entering turns that session
 * into a being in a line, even on a connection that never logged in. While somebody plays, his
 * being holds his level, place and life, and leaving writes them back to his progress. m_lines
 * doesn't keep a line open: guests and m_awaited do.
 */
#include "devserver/game/GameWorld.h"

#include <ctime>
#include <stdexcept>

#include "devserver/game/Fights.h"
#include "devserver/game/Gathering.h"
#include "devserver/game/Growth.h"
#include "devserver/game/Minds.h"
#include "devserver/game/Outfits.h"
#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "schema/codec/Records.h"

using namespace PBProto;
using Ombrin::FindFirst;

namespace {

constexpr std::int32_t WrongPassword = -1, NoSuchRole = -2, NoSuchSession = -3, OtherServer = -4, NameTaken = -408,
                       NameUnfit = -11429;
// In seconds, which makes one day.
constexpr std::int32_t DeletionDelay = 86400;
// Clients number those who live on them alone from 1 to 0xFFFFFF.
constexpr std::int32_t FirstPlayer = 0x2000000;

std::int32_t Now() {
    return static_cast<std::int32_t>(std::time(nullptr));
}

// Clients send a digest; robots, and accounts of a channel, whatever they have.
bool IsPassword(const DevServer::Account& account, const std::string& given) {
    // Either the password as it stands, or the MD5 of name, space and password in capitals.
    return given == account.password() ||
           given == engine::ToUpper(engine::Md5Of(account.name() + " " + account.password()));
}

// Records of shenbing.txt: those who strike have a blade, the others a fan.
std::int32_t FirstWeapon(std::int32_t occupation) {
    constexpr std::int32_t Blade = 4001, Fan = 4003;
    return occupation == 1 ? Blade : Fan;
}

// Null without an account as well as without such a role, so callers need one check for both.
PBAccRole4Login* RoleOf(DevServer::Account* account, std::int32_t roleId) {
    if (!account)
        return nullptr;
    auto& roles = *account->mutable_role();
    const auto found = std::ranges::find(roles, roleId, &PBAccRole4Login::role_id);
    return found == roles.end() ? nullptr : &*found;
}

Being MakePlayer(Guest& guest, const PBAccRole4Login& role, const DevServer::Progress& progress) {
    Being player;
    player.guest = &guest;
    // The higher level counts: a new role has level 1, but if the world's newcomers have progress
    // of level 30, he starts at 30.
    player.level = std::max(role.role_lv(), progress.level());
    player.experience = progress.experience();
    PBEntityData& record = player.record;
    record.set_entity_id(FirstPlayer + role.role_id());
    record.set_entity_type(static_cast<std::uint32_t>(BeingKind::Player));
    record.set_mount_id(progress.mount());
    *record.mutable_fashion_view() = role.fashion_view();
    PBRoleMainData& facts = *record.mutable_role_main_data();
    facts.set_role_id(role.role_id());
    facts.set_role_name(role.role_name());
    facts.set_role_lv(player.level);
    facts.set_xiuwei_level(player.level);
    facts.set_role_power(Growth::PowerOf(player.level));
    facts.set_gender_type(role.gender_id());
    facts.set_occup_type(role.occup_id());
    facts.set_style(role.style());
    facts.set_shenbing_id(role.shenbing_id());
    facts.set_mount_id(progress.mount());
    facts.set_wing_id(progress.wings());
    facts.set_pet_id(progress.pet());
    facts.set_fabao_id(progress.magic_weapon());
    facts.set_portrait_id(progress.portrait());
    // Full life comes first, then what he had left. The other way round, MakeWhole would cover up
    // his wounds.
    Fights::MakeWhole(player, Growth::LifeOfPlayer(player.level));
    Fights::Resume(player, progress.life(), progress.power());
    return player;
}

// A kind that the book doesn't know, or that can't attack, keeps the level, size and life of a
// plain Being.
Being MakeCreature(const PBEntityData& record, const Rulebook& book) {
    const Rulebook::CreatureKind* const kind = book.FindCreature(static_cast<std::int32_t>(record.sheet_id()));
    Being creature;
    creature.record = record;
    creature.errand.home = creature.errand.goal = record.pos();
    if (kind && kind->can_attack()) {
        creature.level = kind->level();
        creature.radius = book.SizeOf(*kind);
        Fights::MakeWhole(creature, Growth::LifeOfCreature(kind->level(), kind->monster_type()));
    }
    return creature;
}

}

GameWorld::GameWorld(DevServer::World world, Rulebook book) : m_world(std::move(world)), m_book(std::move(book)) {
    // OnEnter falls back on scene 0, so there has to be one.
    if (m_world.scene().empty())
        throw std::invalid_argument("the world has no scene");
}

// Level, place and life in the progress of those who are playing are out of date, so they are
// remembered before the copy is made.
DevServer::Players GameWorld::Players() {
    for (const auto& known : m_lines) {
        const std::shared_ptr<Line> line = known.lock();
        if (!line)
            continue;
        line->ForEach([&](const Being& being) {
            if (being.guest)
                Remember(being, line->scene());
        });
    }
    DevServer::Players players;
    *players.mutable_account() = m_world.account();
    for (const auto& [role, progress] : m_progress)
        *players.add_progress() = progress;
    return players;
}

// Belongs before the first login: guests and sessions hold pointers to accounts, and this replaces
// the list under them.
void GameWorld::Recall(const DevServer::Players& players) {
    *m_world.mutable_account() = players.account();
    for (const DevServer::Progress& progress : players.progress())
        m_progress[progress.role_id()] = progress;
    // New numbers begin after the highest role: with roles 5 and 9 recalled into a fresh world,
    // the next is 10.
    for (const DevServer::Account& account : players.account()) {
        for (const PBAccRole4Login& role : account.role())
            m_lastId = std::max(m_lastId, role.role_id());
    }
}

// A request is refused when it names a gateway and the world lists others: with 3 listed, 4 is
// refused, while a request that names none is let in.
template <class Request>
bool GameWorld::IsMeant(const Request& request) const {
    const auto& own = m_world.gateway_id();
    return own.empty() || !request.has_gateway_id() ||
           std::ranges::find(own, static_cast<std::int32_t>(request.gateway_id())) != own.end();
}

// A new name gets an account at once, and the password that comes with it, in whatever form,
// becomes its password. The list leaves its elements in place when others are added, so the guest
// may keep a pointer.
DevServer::Account& GameWorld::AccountOf(const PBMsgLoginDataRequest& request) {
    auto& accounts = *m_world.mutable_account();
    const auto found = std::ranges::find(accounts, request.user_name(), &DevServer::Account::name);
    if (found != accounts.end())
        return *found;
    DevServer::Account& made = *accounts.Add();
    made.set_name(request.user_name());
    made.set_password(request.password());
    return made;
}

// The gateway is checked first, so that a login meant for another server makes no account here.
// The voice number is a CRC shifted right by one bit, which keeps it from being negative.
PBMsgLoginDataResponse GameWorld::OnLogin(Guest& guest, const PBMsgLoginDataRequest& request) {
    PBMsgLoginDataResponse reply;
    if (!IsMeant(request)) {
        reply.set_return_code(OtherServer);
        return reply;
    }
    DevServer::Account& account = AccountOf(request);
    if (!IsPassword(account, request.password())) {
        reply.set_return_code(WrongPassword);
        return reply;
    }
    guest.account = &account;
    reply.set_user_name(account.name());
    reply.set_acc_id(1);
    reply.set_game_id(1);
    // Whom the voice service hears: nobody else has it.
    reply.set_gme_open_id(static_cast<std::int32_t>(engine::Crc32Of(account.name()) >> 1));
    *reply.mutable_acc_role_list()->mutable_acc_role() = account.role();
    return reply;
}

// Roles that are marked for removal still hold their names, since they stay in their accounts.
bool GameWorld::IsTaken(const std::string& name) const {
    return std::ranges::any_of(m_world.account(), [&](const DevServer::Account& account) {
        return FindFirst(account.role(), &PBAccRole4Login::role_name, name) != nullptr;
    });
}

PBMsgNewRoleResponse GameWorld::OnNewRole(Guest& guest, const PBMsgNewRoleRequest& request) {
    PBMsgNewRoleResponse reply;
    // It could pass for the marks of a text, and so for somebody else's.
    if (request.role_name().find_first_of("<>") != std::string::npos) {
        reply.set_return_code(NameUnfit);
        return reply;
    }
    // Without a login there is no account to add to, and the client hears the same code as for a
    // taken name.
    if (IsTaken(request.role_name()) || !guest.account) {
        reply.set_return_code(NameTaken);
        return reply;
    }
    PBAccRole4Login& role = *guest.account->add_role();
    // Roles and sessions draw from one counter, so a new role never gets the number of a session.
    role.set_role_id(++m_lastId);
    role.set_role_name(request.role_name());
    role.set_role_lv(1);
    role.set_gender_id(request.gender_id());
    role.set_occup_id(request.occup_id());
    role.set_style(request.style());
    role.set_shenbing_id(FirstWeapon(request.occup_id()));
    role.set_create_sec(Now());
    *role.mutable_fashion_view() = request.fashion_view();
    *role.mutable_role_dongbu() = m_world.recording();
    *reply.mutable_acc_role_list()->mutable_acc_role() = guest.account->role();
    return reply;
}

// Just sets the role's time and leaves it in its account, so OnRecoverRole can set the time back
// to 0.
PBMsgRemoveRoleResponse GameWorld::OnRemoveRole(Guest& guest, const PBMsgRemoveRoleRequest& request) {
    PBMsgRemoveRoleResponse reply;
    reply.set_role_id(request.role_id());
    reply.set_time_before_delete(DeletionDelay);
    if (PBAccRole4Login* const role = RoleOf(guest.account, request.role_id()))
        role->set_time_before_delete(DeletionDelay);
    else
        reply.set_return_code(NoSuchRole);
    return reply;
}

PBMsgRecoverRoleResponse GameWorld::OnRecoverRole(Guest& guest, const PBMsgRecoverRoleRequest& request) {
    PBMsgRecoverRoleResponse reply;
    reply.set_role_id(request.role_id());
    if (PBAccRole4Login* const role = RoleOf(guest.account, request.role_id()))
        role->set_time_before_delete(0);
    else
        reply.set_return_code(NoSuchRole);
    return reply;
}

PBMsgRoleRandomNameResponse GameWorld::OnRandomName(Guest&, const PBMsgRoleRandomNameRequest&) {
    PBMsgRoleRandomNameResponse reply;
    const auto addFree = [this](const auto& names, auto& free) {
        std::ranges::copy_if(names, google::protobuf::RepeatedFieldBackInserter(&free),
                             [this](const std::string& name) { return !IsTaken(name); });
        // Players may add to one.
        if (free.empty())
            free = names;
    };
    addFree(m_world.male_name(), *reply.mutable_male_name());
    addFree(m_world.female_name(), *reply.mutable_female_name());
    return reply;
}

// Lets a client go on over another connection, where nobody has logged in: the number leads
// OnEnter to the account and the role.
std::int32_t GameWorld::OpenSession(DevServer::Account* account, std::int32_t roleId) {
    m_sessions[++m_lastId] = {account, roleId};
    return m_lastId;
}

// Needs a login on this connection, as RoleOf finds nothing without an account. The player isn't
// in a scene yet: he brings the session to scenePort, which the "scene" command may have changed.
PBMsgAddInGameResponse GameWorld::OnJoin(Guest& guest, const PBMsgAddInGameRequest& request) {
    PBMsgAddInGameResponse reply;
    PBAccRole4Login* const role = RoleOf(guest.account, request.role_id());
    if (!role) {
        reply.set_return_code(NoSuchRole);
        return reply;
    }
    role->set_last_login_sec(Now());
    reply.set_scene_listen_ip("127.0.0.1");
    reply.set_scene_listen_port(scenePort);
    reply.set_scene_session_id(OpenSession(guest.account, role->role_id()));
    reply.set_role_id(role->role_id());
    reply.set_acc_id(1);
    // The channel's addresses name its port.
    reply.set_charge_server_ip("127.0.0.1");
    return reply;
}

PBMsgEnterGameSceneResponse GameWorld::OnEnter(Guest& guest, const PBMsgEnterGameSceneRequest& request) {
    PBMsgEnterGameSceneResponse reply;
    if (!IsMeant(request)) {
        reply.set_return_code(OtherServer);
        return reply;
    }
    // An unknown number makes an empty session here. It has no account, so RoleOf finds no role
    // and the request is refused below.
    const Session session = m_sessions[request.scene_session_id()];
    const PBAccRole4Login* const role = RoleOf(session.account, session.roleId);
    if (!role || role->role_id() != request.role_id()) {
        reply.set_return_code(NoSuchSession);
        return reply;
    }
    guest.account = session.account;
    // Has to come before the progress is read. Sending the older one away makes him leave, which
    // writes down his last level, place and life for the new being to start from. It also keeps
    // two beings with one id out of the lines.
    EndOlderSession(FirstPlayer + role->role_id());
    // Progress that is there stays as it is. Who plays for the first time gets a copy of the
    // world's newcomer.
    const DevServer::Progress& progress = m_progress.try_emplace(role->role_id(), m_world.newcomer()).first->second;
    // When the world doesn't have the scene of his progress, the place in it is of no use either,
    // and he begins at the start of scene 0.
    const DevServer::Scene* const last = FindScene(progress.scene_id());
    EnterScene(guest, MakePlayer(guest, *role, progress), last ? *last : m_world.scene(0),
               last ? &progress.place() : nullptr);
    // Read again from the line, since EnterScene may have given him another place than the one he
    // came with.
    const Being& player = *guest.being();

    reply.set_acc_id(request.acc_id());
    reply.set_role_id(role->role_id());
    reply.set_gateway_id(request.gateway_id());
    reply.set_scene_id(guest.line->scene().id());
    reply.set_role_create_sec(role->create_sec());
    reply.set_server_time(Now());
    reply.set_user_cmd(1);
    reply.mutable_num_data()->set_yuanbao(progress.yuanbao());
    reply.mutable_num_data()->set_cur_exp(player.experience);
    reply.mutable_num_data()->set_max_exp(Growth::ExperienceFor(player.level));
    if (progress.has_front_data())
        *reply.mutable_front_data() = progress.front_data();
    *reply.mutable_user_entity() = player.record;
    *reply.mutable_entity_list() = guest.line->SeenBy(guest.entityId);
    // The server holds notices back while a request is answered. So the client gets this reply
    // first, then its skills, its surroundings and the word that it has entered.
    guest.tell(MSGID_FIGHT_SKILLLIST_NOTIFY, KnownSkills());
    Arrive(guest);
    guest.tell(MSGID_CORE_ENTERED_GAMESCENE_NOTIFY, PBMsgEnterGameSceneNotify());
    return reply;
}

// Has to return after sending him away: that removes the being to which older points.
void GameWorld::EndOlderSession(std::int32_t player) {
    constexpr int PlaysElsewhere = -16110;
    for (const auto& known : m_lines) {
        const std::shared_ptr<Line> line = known.lock();
        const Being* const older = line ? line->Find(player) : nullptr;
        if (older && older->guest) {
            older->guest->sendAway(PlaysElsewhere);
            return;
        }
    }
}

PBMsgHeartbeatResponse GameWorld::OnHeartbeat(Guest&, const PBMsgHeartbeatRequest& request) {
    PBMsgHeartbeatResponse reply;
    reply.set_key(request.key());
    return reply;
}

PBMsgSceneEnterReadyResponse GameWorld::OnReady(Guest& guest, const PBMsgSceneEnterReadyRequest&) {
    // Who loads a scene misses how his wounds heal.
    if (const Being* const player = guest.being())
        Fights::TellNumbers(*guest.line, *player);
    return {};
}

// Slots follow the order of the world's list: three skills get 0, 1 and 2, and the roll gets 255.
// It's the same for everybody, whatever his occupation.
PBSkillInfoList GameWorld::KnownSkills() const {
    // The bar's own place for it.
    constexpr int Roll = 255;
    PBSkillInfoList known;
    const auto add = [&known](std::int32_t skill, int slot) {
        PBUserSkillInfo& info = *known.add_skillinfo_list();
        info.set_skill_id(skill);
        info.set_skill_slot(slot);
    };
    for (int slot = 0; slot < m_world.skill_size(); ++slot)
        add(m_world.skill(slot), slot);
    if (m_world.has_roll())
        add(m_world.roll(), Roll);
    return known;
}

// Goes into the progress at once, and OnEnter hands it back. Remember leaves it alone.
void GameWorld::OnFrontData(Guest& guest, const PBMsgFrontDataReport& report) {
    if (const Being* const player = guest.being())
        *m_progress[player->record.role_main_data().role_id()].mutable_front_data() = report.front_data();
}

// The player must be in his line already, as place, angle and neighbours are read from there.
void GameWorld::Arrive(const Guest& guest) {
    PBMsgSceneSwitchSceneNotify notice;
    notice.set_scene_id(guest.line->scene().id());
    notice.set_line_id(guest.line->number());
    *notice.mutable_pos() = guest.being()->Place();
    notice.set_angle(guest.being()->record.angle());
    *notice.mutable_entity_list() = guest.line->SeenBy(guest.entityId);
    guest.tell(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, notice);
    Outfits::TellAll(*guest.line, *guest.being());
}

// 0 asks for the first line with room. Another number asks for that very line, which is opened if
// need be, and null means that it's full.
std::shared_ptr<Line> GameWorld::FindLine(const DevServer::Scene& scene, std::int32_t number) {
    std::erase_if(m_lines, [](const auto& line) { return line.expired(); });
    std::map<std::int32_t, std::shared_ptr<Line>> open;
    for (const auto& known : m_lines) {
        // The erase above has dropped those that ended, so the lock gives a line here. Scenes are
        // compared by address: the caller must pass the world's own, not a copy.
        if (const auto line = known.lock(); &line->scene() == &scene)
            open[line->number()] = line;
    }
    const auto hasRoom = [&](std::int32_t each) {
        return !open.contains(each) || open[each]->PlayerCount() < scene.players_a_line();
    };
    if (number != 0 && !hasRoom(number))
        return nullptr;
    for (std::int32_t each = 1; number == 0; ++each)
        number = hasRoom(each) ? each : 0;
    if (open.contains(number))
        return open[number];
    const auto line = std::make_shared<Line>(m_world, scene, m_book, number);
    for (const PBEntityData& entity : scene.entity())
        line->Put(MakeCreature(entity, m_book));
    // Noted without being held: the caller must keep the result, or the line closes at once.
    m_lines.push_back(line);
    return line;
}

// Without a place he begins where the scene starts. A line other than 0 must have room before this
// is called, since FindLine gives null for a full one.
void GameWorld::EnterScene(Guest& guest, Being player, const DevServer::Scene& scene, const PBPosition* place,
                           std::int32_t line) {
    guest.entityId = player.Id();
    guest.line = FindLine(scene, line);
    player.Place() = guest.line->FreePlace(place ? *place : scene.start(), player.Id());
    constexpr double LooksAround = 6;
    // A time on the line's own clock, not a span: who enters at 100 gets 106.
    player.noticedFrom = guest.line->Now() + LooksAround;
    guest.line->Add(std::move(player));
}

void GameWorld::Pass(double seconds) {
    std::erase_if(m_awaited, [](const Awaited& awaited) { return awaited.line->Now() > awaited.until; });
    for (const auto& known : m_lines) {
        // Held during the whole step, so the line stays even if its last guest goes meanwhile.
        const std::shared_ptr<Line> line = known.lock();
        if (!line)
            continue;
        line->Step(seconds);
        line->ForEach([&](Being& being) {
            // Thinking may remove the being, so its id is kept and it's looked up again before the
            // rest is done to it.
            const std::int32_t id = being.Id();
            Minds::Think(*line, being, seconds);
            if (Being* const left = line->Find(id)) {
                Fights::Pass(*line, *left, seconds);
                Gathering::Pass(*line, *left);
                Outfits::Pass(*line, *left);
            }
        });
        Minds::CareForCompany(*line);
    }
}

// Takes down what MakePlayer reads when he comes back. The being must have a guest, through whom
// his account is found. Ingots aren't touched, as GiveIngots puts them into the progress directly.
void GameWorld::Remember(const Being& player, const DevServer::Scene& scene) {
    const PBRoleMainData& facts = player.record.role_main_data();
    DevServer::Progress& progress = m_progress[facts.role_id()];
    progress.set_role_id(facts.role_id());
    progress.set_level(player.level);
    progress.set_experience(player.experience);
    progress.set_scene_id(scene.id());
    // Nobody comes back in the middle of a lake.
    *progress.mutable_place() = player.record.fly_state() == EFlyState_Normal ? player.Place() : player.takeOff;
    progress.set_mount(player.record.mount_id());
    progress.set_wings(facts.wing_id());
    progress.set_pet(facts.pet_id());
    progress.set_magic_weapon(facts.fabao_id());
    progress.set_portrait(facts.portrait_id());
    progress.set_life(player.life);
    progress.set_power(player.power);
    // The role has its own level, weapon and clothes, which OnLogin sends before anybody enters,
    // so they are brought up to date too.
    if (PBAccRole4Login* const role = RoleOf(player.guest->account, facts.role_id())) {
        role->set_role_lv(player.level);
        role->set_shenbing_id(facts.shenbing_id());
        *role->mutable_fashion_view() = player.record.fashion_view();
    }
}

void GameWorld::Leave(Guest& guest) {
    constexpr double Patience = 60;
    // Keeps the line open for 60 seconds of its own time, so who comes back soon can find it still
    // running. This has to come before LeaveScene, which takes the line from the guest.
    if (guest.line)
        m_awaited.push_back({guest.line, guest.line->Now() + Patience});
    LeaveScene(guest);
}

void GameWorld::LeaveScene(Guest& guest) {
    // With the line taken from the guest first, a second call finds nothing to do. The local
    // pointer keeps the line open until the end.
    const std::shared_ptr<Line> line = std::exchange(guest.line, {});
    Being* const player = line ? line->Find(guest.entityId) : nullptr;
    if (!player)
        return;
    // Has to come before the removal, which ends the being that is read here. What he owns goes
    // with him.
    Remember(*player, line->scene());
    line->ForEach([&](const Being& being) {
        if (being.record.owner_id() == guest.entityId)
            line->Remove(being.Id());
    });
    line->Remove(guest.entityId);
}

// Who is present hears the new total, not what was added: 6 on top of 10 are told as 16.
void GameWorld::GiveIngots(std::int32_t roleId, std::int32_t count, Guest* present) {
    DevServer::Progress& progress = m_progress.try_emplace(roleId, m_world.newcomer()).first->second;
    progress.set_yuanbao(progress.yuanbao() + count);
    if (!present)
        return;
    PBMsgPlayerNumericalDataNotify notice;
    notice.mutable_num_data()->set_yuanbao(progress.yuanbao());
    present->tell(MSGID_PLAYER_NUMERICAL_DATA_NOTIFY, notice);
}

// Opens a session as OnJoin does, so the client can enter over a new connection. Until then he
// stays in his line, and OnEnter sends the older connection away if it's still there.
void GameWorld::SwitchServer(Guest& guest) {
    if (!guest.line)
        return;
    PBMsgSwitchServerNotify notice;
    notice.set_service_listen_ip("127.0.0.1");
    notice.set_service_listen_port(scenePort);
    notice.set_session_id(OpenSession(guest.account, guest.being()->record.role_main_data().role_id()));
    guest.tell(MSGID_CORE_SWITCH_SERVER_NOTIFY, notice);
}
