/*
 * Turns the record of one level attempt into the positional values of its log event, and carries
 * that record through the store as JSON. The formatters accept a record whose start or finish is
 * absent and put fixed values in their place, so a half-filled attempt can still be sent. The
 * serializer writes the parts under separate keys, and the main key stands for the whole: its
 * presence alone decides whether there is anything to load.
 */
#include "platform/analytics/commonlog/ClearInfoData.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/commonlog/CommonLog.h"
#include "platform/analytics/commonlog/MarrowbyLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/store/Wallet.h"

#include <fmt/ranges.h>

namespace Q7NModule::CommonLog
{

using Q7NPlatform::AnalyticsBase::AnalyticsUtils;
using Q7NPlatform::Diagnostics::Q7NLogger;

static std::string WithSlashes(const std::vector<std::string>& entries) { return fmt::to_string(fmt::join(entries, "/")); }

// A name held in the record wins over the current one, so a restored attempt reports its own level
// even if another has been begun since.
std::string ClearInfoData::StageName() const { return main.stageName ? *main.stageName : MarrowbyStage::StageName(); }

std::string ClearInfoData::StarInfo() const
{
    // An unknown side becomes -1, and so does the earlier star on a first try: 2 stars before and
    // 3 now give "2_3", a first try with 3 gives "-1_3".
    return fmt::format("{0}_{1}", start && !start->IsLastLv ? start->previousStar : -1, finish ? finish->currentStar : -1);
}

std::string ClearInfoData::MoveInfo() const
{
    if (!start || !finish) return "0_0_0_0";
    // Used moves are given plus earned minus left: 20 given, 5 earned and 3 left give "20_5_22_3".
    // Widening before the addition keeps the sum from overflowing an int.
    return fmt::format("{0}_{1}_{2}_{3}", start->givenMove, main.earnMoveCount,
                       int64_t(start->givenMove) + main.earnMoveCount - finish->leftMove, finish->leftMove);
}

std::string ClearInfoData::MakeMissionInfo() const
{
    if (!start || !finish) return "NULL";
    const auto &before = start->startMissionInfo, &after = finish->finishMissionInfos;
    // The lists are paired by index and the name comes from the start, so both must keep the same
    // order. Lists of different length give an empty text instead of reading past the shorter one.
    if (!before || !after || before->size() != after->size()) return "";
    std::vector<std::string> entries;
    for (size_t i = 0; i < before->size(); ++i)
        entries.push_back(fmt::format("{0}_{1}_{2}", (*before)[i].Name, (*before)[i].Count, (*after)[i].Count));
    return WithSlashes(entries);
}

void ClearInfoData::SendLog() const
{
    std::vector<std::string> owned;
    // The record holds only the ids; the counts are read from the wallet at the moment of sending.
    for (const std::string& id : main.inventoryItems)
        owned.push_back(fmt::format("{0}_{1}", id, Q7NPlatform::Store::Wallet::GetItemCount(id)));
    const std::string used = WithSlashes(main.usedItems), inventory = WithSlashes(owned);
    // Both lists share one fate: if one has 40 characters and the other 120, both columns say
    // "next" and both follow separately.
    const bool fits = AnalyticsUtils::Length(used) <= LogMaxLength && AnalyticsUtils::Length(inventory) <= LogMaxLength;

    LogHelper::Log(Constants::ClearInfoEventName,
                   {ClearState(), fmt::format("{:.2f}", PlayTime()), StageName(), StarInfo(), main.narrowness, MoveInfo(),
                    AnalyticsUtils::TruncateText(MakeMissionInfo(), LogMaxLength), main.continueCount, main.failReason, ScoreInfo(),
                    main.assetBundleVersion, main.dynamicDifficulty, fits ? used : "next", fits ? inventory : "next", main.customData});
    if (fits) return;

    for (const auto& [eventName, text] : {std::pair("Clearinfo_usedItems", used), std::pair("Clearinfo_inventoryItems", inventory)})
    {
        // The stage name comes first, since these events carry nothing else that ties them to the
        // attempt.
        EventValues values{StageName()};
        for (const std::string& piece : AnalyticsUtils::Slices(text, LogMaxLength)) values.emplace_back(piece);
        LogHelper::Log(eventName, values);
    }
}

void ClearInfoData::SendNarrownessLog(WinInfo winInfo) const
{
    LogHelper::Log(Constants::ClearInfoNarrownessEventName, {int(winInfo), main.continueCount, StageName(), main.narrowness});
}

bool ClearInfoDataSerializer::HasSavedLog() { return Engine::Store::Main().HasKey(MainKey); }

void ClearInfoDataSerializer::SaveLog(const ClearInfoData& clearInfoData)
{
    const auto save = [](const char* key, const auto& part)
    { Engine::Store::Main().SetString(key, Engine::WriteJson(Engine::ToJson(part))); };
    save(MainKey, clearInfoData.main);
    // An absent part leaves its key untouched, so a value saved there earlier stays until
    // RemoveSavedLog deletes it.
    if (clearInfoData.start) save(StartKey, *clearInfoData.start);
    if (clearInfoData.finish) save(EndKey, *clearInfoData.finish);
}

std::optional<ClearInfoData> ClearInfoDataSerializer::LoadSavedLog()
{
    if (!HasSavedLog()) return std::nullopt;
    const auto load = [](const char* key, const char* name, auto& part)
    {
        // A missing key is no error: the part keeps its default, which for start and finish means
        // absent.
        if (!Engine::Store::Main().HasKey(key)) return;
        const std::string text = Engine::Store::Main().GetString(key);
        Q7NLogger::Log("LoadSavedLog: {}: {}", name, text);
        Engine::FromJson(part, Engine::ParseJson(text));
    };
    // One unreadable part discards the whole attempt, so callers never get a partly filled record
    // from a failed read.
    try
    {
        ClearInfoData data;
        load(MainKey, "mainString", data.main);
        load(StartKey, "startString", data.start);
        load(EndKey, "endString", data.finish);
        return data;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("LoadSavedLog: Exception: {0}", failure.what());
        return std::nullopt;
    }
}

void ClearInfoDataSerializer::RemoveSavedLog()
{
    for (const char* key : {StartKey, EndKey, MainKey}) Engine::Store::Main().DeleteKey(key);
}

}
