#include "game/cloud_save/TwoSaves.h"

#include "game/cloud_save/DeviceKeys.h"
#include "game/cloud_save/SyncDataConverter.h"
#include "platform/account/SocialSignIn.h"

namespace DataSync
{

using Q7NPlatform::Talvor::SocialSignIn;

std::string TwoSaves::Player()
{
    const std::string person = SocialSignIn::PersonId();
    return person.empty() ? Owner() : person;
}

bool TwoSaves::IsAnothers() { return !Owner().empty() && Player() != Owner() && !SocialSignIn::LeadsHere(); }

ValueAt<std::string> TwoSaves::OwnerIn(const std::string& account) { return ValueAt<std::string>("CLOUD_SAVE_OWNER_IN_" + account); }

ValueAt<std::string> TwoSaves::Waiting(const std::string& key, const std::string& owner)
{
    return ValueAt<std::string>(fmt::format("{}_LEFT_{}", key, owner));
}

/// Whoever deletes his account takes nothing from the others that they have paid for.
static const ListEntry leavesWhatWaitsForOthers(Q7NPlatform::Talvor::TalvorHelper::BelongsToOthers, 0, [](std::string_view key)
{
    if (key.starts_with(TwoSaves::OwnerIn("").Key)) return ValueAt<std::string>(std::string(key))() != TwoSaves::Owner();
    return std::ranges::any_of(TwoSaves::Parts.Answers(), [key](const TwoSaves::Part& part)
    { return key.starts_with(TwoSaves::Waiting(part.key, "").Key) && key != TwoSaves::Waiting(part.key, TwoSaves::Owner()).Key; });
});

static void Leave(const TwoSaves::Part& part, const std::string& text, const std::string& owner)
{
    if (text.empty()) return;
    const ValueAt<std::string> waiting = TwoSaves::Waiting(part.key, owner);
    waiting = part.join(waiting(), text);
}

void TwoSaves::GiveUp(const SyncDataContainer& save)
{
    for (const Part& part : Parts.Answers()) Leave(part, save.TextOf(part.key), Player());
}

template <class T> static void Move(const std::string& from, const std::string& to)
{
    const ValueAt<T> value(from);
    if (!value.IsStored()) return;
    ValueAt<T>{to} = value();
    value.Forget();
}

/// What a player has on this phone alone waits here for him, and the next one finds his own, or nothing yet.
static void ExchangeWhatStaysHere(const std::string& owner, const std::string& player)
{
    const std::string earlier = TwoSaves::OwnerIn(Q7NPlatform::Talvor::TalvorHelper::UserId())(); // the player, with another identity
    for (const SavedKey* saved : SavedKey::All())
    {
        if (saved->Where != OnPhone || IsDeviceKey(saved->Key)) continue;
        const auto move = saved->Type == DataType::Int ? Move<int> : saved->Type == DataType::Float ? Move<float> : Move<std::string>;
        move(saved->Key, TwoSaves::Waiting(saved->Key, owner).Key);
        for (const std::string& returning : {earlier, player}) move(TwoSaves::Waiting(saved->Key, returning).Key, saved->Key);
    }
}

void TwoSaves::GiveUpThisPhones()
{
    const std::string player = Player(), owner = Owner().empty() ? player : Owner();
    for (const Part& part : Parts.Answers()) Leave(part, ValueAt<std::string>(part.key)(), owner);
    if (owner != player) // what the player's save does not name would stay, and a beginner's names nothing
    {
        const Ref<SyncDataContainer> save = SyncDataConverter::CurrentData();
        for (const SyncTargetData& entry : save->GetPlayerPrefsData()) ValueAt<std::string>(entry.key).Forget();
        ExchangeWhatStaysHere(owner, player);
    }
    Owner = player;
}

void TwoSaves::TakePhone()
{
    if (!SocialSignIn::PersonId().empty() && !SocialSignIn::LeadsHere()) return;
    const ValueAt<std::string> ownerHere = OwnerIn(Q7NPlatform::Talvor::TalvorHelper::UserId());
    const std::string earlier = ownerHere(); // at first nobody: under no name lies what earlier versions could not give a guest
    Owner = Player();
    ownerHere = Owner();
    for (const Part& part : Parts.Answers())
        for (const std::string& owner : {earlier, Owner()})
            if (const ValueAt<std::string> waiting = Waiting(part.key, owner), text(part.key); waiting.IsStored())
            {
                text = part.join(text(), waiting());
                waiting.Forget();
            }
    Joined.Run();
}

static std::string Later(const std::string& kept, const std::string& other)
{
    const auto read = [](const std::string& text)
    { return DateTime::ParseExact(text, PlayerPrefsHelper::SavedDateFormat).value_or(DateTime()); };
    return read(other) > read(kept) ? other : kept;
}

LaterDate::LaterDate(std::string key)
    : date(std::move(key), InCloud), entry(TwoSaves::Parts, 0, [this] { return TwoSaves::Part{date.Key, Later}; })
{}

}
