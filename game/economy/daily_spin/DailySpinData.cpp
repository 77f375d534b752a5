/*
 * Loads the tables and prices of the wheel, draws slots by weight and keeps the player's record.
 * The tables come from a JSON asset, or from built-in values when that is of no use. The record is
 * stored as one JSON text under one key, and savedText holds its last known form, so that Save
 * writes only after a change.
 */
#include "game/economy/daily_spin/DailySpinData.h"

#include "engine/core/Random.h"
#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "game/data/SavedValue.h"
#include "game/Prelude.h"

DailySpinDataContainer DailySpinDataContainer::Load()
{
    DailySpinDataContainer data;
    const Ref<TextAsset> file = Resources::Load<TextAsset>("DailySpinDataContainer");
    const bool isRead = file && Guard([&] { return FromJson(data, ParseJson(file->text)), true; });
    // An asset without prices is turned down too, since GetCurrentPrice clamps to the last index
    // of that list and needs at least one entry.
    return isRead && !data.coinSpinPrice.empty() ? data : CreateDefault();
}

DailySpinDataContainer DailySpinDataContainer::CreateDefault()
{
    Q7NLogger::LogError("(DailySpinDataContainer.CreateDefault) Fail to Load DailySpinData, Created Default One.");
    DailySpinDataContainer data;
    data.SetToDefault();
    return data;
}

void DailySpinDataContainer::SetToDefault()
{
    using R = RewardInfo;
    const auto table = [](const RewardInfos& rewards, const std::vector<int>& weights)
    {
        DailySpinTable slots;
        for (size_t i = 0; i < rewards.size(); ++i) slots.push_back({weights[i], false, {rewards[i]}});
        return slots;
    };
    const RewardInfos free{R::Line(1),       R::Bomb(1),       R::Rainbow(1),        R::Hammer(1),
                           R::HoneyBrush(1), R::HoneyStick(1), R::HeartInfinite(60), R::Coin(700)};
    *this = {};
    coinSpinPrice = {500, 600, 700};
    // Each table has eight slots, as the wheel has, and weights that add up to 100. Both free
    // tables list the same prizes in the same order, so an index means the same in either.
    freeInfos = table(free, {13, 12, 12, 10, 10, 10, 30, 3});
    freeInfosForRich = table(free, {18, 13, 13, 9, 9, 9, 28, 1});
    bonusInfos = table({R::Hammer(1), R::Line(2), R::HoneyBrush(1), R::Bomb(2), R::HoneyStick(1), R::Rainbow(2), R::Coin(900)},
                       {11, 25, 11, 25, 11, 12, 4});
    bonusInfos.push_back({1, true, {R::Coin(700), R::Line(1), R::Bomb(1)}});
}

// ---- the draw

int DailySpinUtility::GetRewardIdentifier(const DailySpinRewardInfo& rewardInfo)
{
    // The order of the rewards does not matter: an id "ab" with count 2 gives (97 + 98) * 2 = 390.
    // Records hold the result, so another formula would no longer match them.
    unsigned identifier = 0;
    for (const RewardInfo& reward : rewardInfo.rewardInfos)
        for (const unsigned char letter : reward.itemId) identifier += letter * unsigned(reward.count);
    return int(identifier);
}

std::optional<DailySpinRewardInfo> DailySpinUtility::GetRandomInfo(const DailySpinTable& rewardTable)
{
    int total = 0, sum = 0;
    for (const DailySpinRewardInfo& slot : rewardTable) total += slot.probability;
    const int pick = Random::Range(0, total);
    for (const DailySpinRewardInfo& slot : rewardTable)
    {
        // With weights 13, 12, 12 a pick of 13 is not below 13 but is below 25, so it takes the
        // second slot.
        sum += slot.probability;
        if (pick < sum) return slot;
    }
    // Reached when no running sum exceeds the pick, as with weights that are all zero. The slot is
    // then drawn evenly.
    Q7NLogger::LogError("(DailySpinUtility.GetRandomInfo) DailySpinInfo is Invalid! (Sum: {0}, Pick: {1}, Cur: {2})", total, pick, sum);
    if (rewardTable.empty()) return {};
    return rewardTable[size_t(Random::Range(0, int(rewardTable.size())))];
}

std::optional<DailySpinRewardInfo> DailySpinUtility::GetRandomInfoExcept(DailySpinTable rewardTable, int ignoreRewardCode)
{
    // Erases from a copy, as the table came by value. The rest keep their weights: without a slot
    // of 25, the others share a total of 75.
    std::erase_if(rewardTable, [&](const DailySpinRewardInfo& slot) { return GetRewardIdentifier(slot) == ignoreRewardCode; });
    return GetRandomInfo(rewardTable);
}

// ---- the player's record

static const ValueAt<std::string> stored{std::string(DailySpinUserData::SaveKey)};

DailySpinUserData DailySpinUserData::LoadOrCreateData()
{
    DailySpinUserData record;
    const std::string text = stored();
    try
    {
        if (!IsBlank(text)) FromJson(record, ParseJson(text));
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("(PlayerPrefsHelper.Get) Error on DailySpinUserData from Json: {}", ShortName(typeid(failure)));
        // The failure may have come after some members were filled.
        record = {};
    }
    // Taken from the record, not from the stored text, so a new record is not dirty until
    // something changes.
    record.savedText = record.AsText();
    return record;
}

void DailySpinUserData::Save()
{
    if (!IsDirty()) return;
    savedText = AsText();
    stored = savedText;
}

std::string DailySpinUserData::AsText() const { return WriteJson(ToJson(*this)); }

DateTime DailySpinUserData::LastSpinTime() const
{
    // A time that cannot be parsed becomes the earliest one, which CheckReset takes for another
    // day.
    return DateTime::ParseExact(lastSpinTime, PlayerPrefsHelper::SavedDateFormat).value_or(DateTime::MinValue());
}

void DailySpinUserData::SetLastSpinTime(DateTime value) { lastSpinTime = value.ToString(PlayerPrefsHelper::SavedDateFormat); }
