/*
 * One list, EachMember, names the members of an effect with flags for their use, and loading,
 * clearing, copying and summing all walk through it. A new member that content sets therefore
 * needs one line there, and its flags decide the rest. The level's table hands out clones by
 * place, and Add sums such effects into a record that Reset has cleared. Members outside the list,
 * such as expired and srcUnit, start with their defaults in a clone.
 */
#include "client/arena/fight/Effect.h"

#include "client/arena/units/Unit.h"

namespace Vortak {

namespace {

// What happens to a member: when the sum is made anew, in a copy for a unit, and in the sum.
enum Use : unsigned {
    Cleared = 1,
    Copied = 2,
    Summed = 4,
    SummedUnlessBoss = 8,

    Owned = Cleared | Copied,
    Shared = Cleared | Copied | Summed,
};

// Every member that content may set, once.
template <class Visit>
void EachMember(const Visit& visit) {
    visit("ID", &Effect::ID, Copied);
    visit("name", &Effect::name, Copied);
    visit("icon", &Effect::icon, Copied);
    visit("desp", &Effect::desp, 0u);
    visit("showOnUI", &Effect::showOnUI, Copied);
    // Not copied, so a clone has the default of 1 whatever the table says.
    visit("hitChance", &Effect::hitChance, 0u);
    visit("duration", &Effect::duration, Owned);
    visit("restoreHitPoint", &Effect::restoreHitPoint, Shared);
    visit("restoreEnergy", &Effect::restoreEnergy, Shared);
    visit("speedMul", &Effect::speedMul, Shared);
    visit("stun", &Effect::stun, Owned | SummedUnlessBoss);
    visit("frozen", &Effect::frozen, Owned | SummedUnlessBoss);
    visit("invincible", &Effect::invincible, Shared);
    // Not summed, so it has to be read from the single effect.
    visit("addHpPercent", &Effect::addHpPercent, Owned);
    visit("addHpOnKill", &Effect::addHpOnKill, Shared);
    visit("expMul", &Effect::expMul, Shared);
    visit("hpMul", &Effect::hpMul, Shared);
    visit("hpRestoreMul", &Effect::hpRestoreMul, Shared);
    visit("skillCDMul", &Effect::skillCDMul, Shared);
    visit("skillSizeMul", &Effect::skillSizeMul, Shared);
    visit("skillSpeedMul", &Effect::skillSpeedMul, Shared);
    visit("skillTimeMul", &Effect::skillTimeMul, Shared);
    visit("skillIntervalMul", &Effect::skillIntervalMul, Shared);
    visit("skillBulletNumAdd", &Effect::skillBulletNumAdd, Shared);
    visit("skillRangeMul", &Effect::skillRangeMul, Shared);
    visit("skillHitNumAdd", &Effect::skillHitNumAdd, Shared);
    visit("damageMul", &Effect::damageMul, Shared);
    // Not copied, because Clone sets it from damageMul.
    visit("beatBackMul", &Effect::beatBackMul, Cleared | Summed);
    visit("critChanceMul", &Effect::critChanceMul, Shared);
    visit("critMultiplierMul", &Effect::critMultiplierMul, Shared);
    visit("pickRangeMul", &Effect::pickRangeMul, Shared);
    visit("triggerEffect", &Effect::triggerEffect, Owned);
}

}

void Item::Fields(engine::FieldList& fields) {
    fields.Add("ID", &Item::ID);
    fields.Add("name", &Item::name);
    fields.Add("icon", &Item::icon);
}

void Effect::Fields(engine::FieldList& fields) {
    EachMember([&](std::string_view memberName, auto member, unsigned) { fields.Add(memberName, member); });
}

void Effect::Reset() {
    EachMember([this](std::string_view, auto member, unsigned use) {
        if (use & Cleared)
            this->*member = {};
    });
    // Not in the list above, so it needs clearing by hand.
    srcAbility = 0;
}

Effect Effect::Clone() const {
    Effect copy;
    EachMember([&](std::string_view, auto member, unsigned use) {
        if (use & Copied)
            copy.*member = this->*member;
    });
    // Who hits harder pushes harder.
    copy.beatBackMul = damageMul;
    return copy;
}

// Changes add up instead of multiplying: two effects with damageMul 0.5 sum to 1, which makes
// damage 2 times as high, not 2.25 times.
void Effect::Add(const Effect& other, bool toBoss) {
    EachMember([&](std::string_view, auto member, unsigned use) {
        using Value = std::remove_cvref_t<decltype(this->*member)>;
        // Text and references have no sum here, and the compile-time branch keeps the addition
        // from being built for them.
        if constexpr (std::is_arithmetic_v<Value>) {
            // Stun has SummedUnlessBoss without Summed: for a boss it stops here, for other units
            // it goes on. Members with neither flag, such as ID, stop here for both.
            if (!(use & Summed) && (toBoss || !(use & SummedUnlessBoss)))
                return;
            if constexpr (std::is_same_v<Value, bool>)
                this->*member |= other.*member;
            else
                this->*member += other.*member;
        }
    });
}

int Effect_DB::GetEffectIndex(int id) const {
    const auto found = std::ranges::find(effectList, id, &Effect::ID);
    return found == effectList.end() ? -1 : static_cast<int>(found - effectList.begin());
}

int Effect_DB::GetEffectID(int index) const {
    // A negative index turns into a huge unsigned number, so one comparison rules out both ends.
    const auto place = static_cast<std::size_t>(index);
    return place < effectList.size() ? effectList[place].ID : 0;
}

std::optional<Effect> Effect_DB::CloneItem(int index) const {
    const auto place = static_cast<std::size_t>(index);
    return index > 0 && place < effectList.size() ? std::optional(effectList[place].Clone()) : std::nullopt;
}

void Effect_DB::Fields(engine::FieldList& fields) {
    fields.Add("effectList", &Effect_DB::effectList);
}

}
