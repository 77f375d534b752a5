/*
 * Keeps the received lives as one JSON text in a value saved on the phone. No list stays in memory
 * between calls: each change reads the box through Lives, alters that copy and writes the whole of
 * it back. New lives are added at the end, so the first entry is the oldest.
 */
#include "game/lobby/teams/HeartBox.h"

#include "game/analytics/NamedFailure.h"
#include "game/data/SavedValue.h"
#include "game/Prelude.h"
#include "platform/time/ServerTime.h"

using namespace Custom;
using Q7NModule::TimeUtility::ClientTime;

namespace
{

SavedValue<std::string> storedBox{HeartBox::SaveKey, OnPhone};

struct HeartBoxContent
{
    std::vector<ReceivedRewardInfo> receivedRewardInfos;
    DESCRIBE_RECORD(HeartBoxContent, receivedRewardInfos)

    void Save() const
    {
        ReportFailure("ReceivedRewardUserData.Save", [this] { storedBox = WriteJson(ToJson(*this)); }, [](const std::exception& failure)
        { return fmt::format("[{}] Fail to convert data to json: {}", ShortName(typeid(failure)), failure.what()); });
    }
};

}

/// One that cannot be read stays as it is until the next life comes, and is reported once.
std::vector<ReceivedRewardInfo> HeartBox::Lives()
{
    HeartBoxContent box;
    const std::string text = storedBox();
    try
    {
        // Nothing stored yet means an empty box and is no failure. A text that parses to null is
        // treated like a broken one.
        const Json json = text.empty() ? JsonObject() : ParseJson(text);
        if (json.is_null()) throw JsonError("Fail To Deserialize!");
        FromJson(box, json);
        return box.receivedRewardInfos;
    }
    catch (const std::exception& failure)
    {
        static std::string reported;
        // Lives is called for nearly every question about the box, so the same broken text would
        // be logged again and again. The exchange remembers this text and compares it with the one
        // before.
        if (std::exchange(reported, text) != text)
            LogHelper::SendAssertLog("ReceivedRewardUserData.LoadOrCreate",
                                     fmt::format("[{}] Fail to convert json to data: {}", ShortName(typeid(failure)), failure.what()));
        return {};
    }
}

bool HeartBox::AddHeart(const std::string& sender)
{
    if (!CanAddHeart()) return false;
    AddHeartForce(sender);
    return true;
}

void HeartBox::AddHeartForce(const std::string& sender, int count)
{
    HeartBoxContent box{Lives()};
    for (int i = 0; i < count; ++i) box.receivedRewardInfos.push_back({sender, ClientTime::GetClientTime(false).ToLocalTime()});
    box.Save();
}

std::optional<ReceivedRewardInfo> HeartBox::TakeOutHeart()
{
    const auto lives = Lives();
    // The list is a copy, so its front can still be returned after the box was saved without it.
    return !lives.empty() && TakeOutHeart(lives.front()) ? std::optional(lives.front()) : std::nullopt;
}

std::optional<ReceivedRewardInfo> HeartBox::TakeOutHeart(const std::string& sender)
{
    const auto lives = Lives();
    const auto his = std::ranges::find(lives, sender, &ReceivedRewardInfo::sender);
    return his != lives.end() && TakeOutHeart(*his) ? std::optional(*his) : std::nullopt;
}

bool HeartBox::TakeOutHeart(const ReceivedRewardInfo& info)
{
    HeartBoxContent box{Lives()};
    // Sender, time and reward all have to match. Lives added in one call may be equal in all
    // three; then the first is erased and the others stay.
    const auto found = std::ranges::find(box.receivedRewardInfos, info);
    if (found == box.receivedRewardInfos.end()) return false;
    box.receivedRewardInfos.erase(found);
    box.Save();
    return true;
}
