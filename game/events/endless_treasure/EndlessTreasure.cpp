#include "game/events/endless_treasure/EndlessTreasure.h"

#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "foundation/utility/CsvFile.h"
#include "foundation/utility/TimeTracker.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/endless_treasure/EndlessTreasurePopup.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/Prelude.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/time/ServerTime.h"

using Q7NModule::Core::CsvFileReader, Q7NModule::Core::CsvRow;
using Q7NPlatform::Store::MarrowbyInstance;

// ---- the calendar

/// Two in each month since September 2023; the first has the number 10. Each ends at the midnight at which it closes, and not on Monday at
/// 17:00 as announced, for countdowns and reminders go by it.
static std::optional<Season> SeasonOfMonths(int index)
{
    constexpr int first = 10, last = 190000, monday = 1;
    if (index < first || index > last) return std::nullopt;
    const DateTime month = DateTime(2023, 9, 1).AddMonths((index - first) / 2);
    const DateTime start = month.AddDays((monday + 7 - month.DayOfWeek()) % 7 + 14 * ((index - first) % 2));
    return Season{index, start.AddHours(8), start.AddDays(7)}; // is announced for the morning, and open all day
}

static Seasons FirstAndThirdWeeks()
{
    const auto at = [](DateTime moment) -> std::optional<Season>
    {
        const int firstOfMonth = 10 + 2 * (12 * (moment.Year() - 2023) + moment.Month() - 9);
        for (const int index : {firstOfMonth, firstOfMonth + 1})
            if (const std::optional<Season> season = SeasonOfMonths(index);
                season && season->start.Date() <= moment && moment < season->end)
                return season;
        return std::nullopt;
    };
    return {at, SeasonOfMonths};
}

EndlessTreasure::EndlessTreasure() : SeasonEvent("EndlessTreasure", "EndlessTreasurePopup", 25, FirstAndThirdWeeks())
{
    OnReceive.Add(*this, [](int index) { Q7NLogger::Log("Get Reward! {0}", index); });
}

SeasonPhase EndlessTreasure::Phase() const
{
    const bool isOpen = Season.Current() && Custom::PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel;
    return isOpen ? SeasonPhase::Running : SeasonPhase::Closed;
}

/// All free gifts come again, so who has had some waits for a time that he cannot set.
void EndlessTreasure::TryResetSeasonIndex()
{
    const int now = Season.CurrentIndex(), before = onGoingSeason();
    if (now < 0 || now == before) return;
    if ((receivedCount() > 0 || now < before) && !Q7NModule::TimeUtility::ServerTime::Instance().IsValidServerTime()) return;
    onGoingSeason = now;
    if (now < before) return; // after a wrong date, an old season does not begin anew
    receivedCount = 0;
    LastShownRewardIndex.Forget();
}

// ---- the gifts

auto EndlessTreasure::Gifts() -> Table&
{
    static Table gifts = []
    {
        constexpr const char* resource = "EndlessTreasureRewardContainer";
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get(resource);
        Table read;
        FromJson(read, ParseJson(Resources::ReadText(resource)));
        if (read.repeatRewards.empty()) throw JsonError("EndlessTreasureManager.GetReward :: reward is null");
        return read;
    }();
    return gifts;
}

auto EndlessTreasure::GetReward(int index) const -> Gift
{
    const auto& [opening, repeated] = Gifts();
    const size_t place = size_t(std::max(index, 0));
    return place < opening.size() ? opening[place] : repeated[(place - opening.size()) % repeated.size()];
}

auto EndlessTreasure::Gift::ShopItem() const -> Q7NPlatform::Store::ShopItem
{
    const auto* const listed = MarrowbyInstance::Instance()->GetShopItemByID(shopItemId);
    if (!listed) throw std::invalid_argument(fmt::format("the catalogue has no gift {}", shopItemId));
    auto item = *listed;
    item.rewards.clear();
    std::ranges::transform(rewards, std::back_inserter(item.rewards), RewardInfo::ToPackage);
    return item;
}

int EndlessTreasure::CountOfNews() const
{
    constexpr int most = 6;
    if (GetReceivedCount() == LastShownRewardIndex()) return 0;
    int count = 0;
    while (count < most && !GetReward(GetReceivedCount() + count).IsSold()) ++count;
    return count;
}

bool EndlessTreasure::IsSeason() const { return Assertion::Check(Season.Current().has_value(), "현재 시즌 기간이 아닙니다."); }

void EndlessTreasure::SetReceived()
{
    if (!IsSeason()) return;
    OnReceive(GetReceivedCount());
    receivedCount += 1;
}

bool EndlessTreasure::TakeFreeGift()
{
    const Gift gift = GetReward(GetReceivedCount());
    return Phase() == SeasonPhase::Running && !gift.IsSold() && Pay(gift.rewards, [this] { SetReceived(); });
}

void EndlessTreasure::OnBought(std::string_view shopItemId)
{
    if (Season.Current() && GetReward(GetReceivedCount()).shopItemId == shopItemId) SetReceived();
}

void EndlessTreasure::ResetReceived()
{
    if (!IsSeason()) return;
    receivedCount = 0;
    BasePopupHandler::SetHaveEverSeen("EndlessTreasurePopup", false);
}

/// All of them, also one that is empty at the end. None is quoted.
static std::vector<std::string> CellsOf(const std::string& line)
{
    std::vector<std::string> cells;
    for (const auto cell : std::views::split(line, ',')) cells.emplace_back(cell.begin(), cell.end());
    return cells;
}

std::string EndlessTreasure::Import(const std::string& csvFile)
{
    static constexpr std::array items{ItemId::Coin,       ItemId::Line,       ItemId::Bomb,     ItemId::Rainbow,      ItemId::Hammer,
                                      ItemId::HoneyBrush, ItemId::HoneyStick, ItemId::MiniBomb, ItemId::HeartInfinite};
    constexpr int minutesOfLives = 10; // to each that is counted
    std::vector<Gift> gifts;
    std::string leftOut; // the first cell that was
    CsvFileReader table(csvFile);
    for (CsvRow line; !table.IsAtEnd();)
    {
        table.ReadRow(line);
        const std::vector<std::string> row = CellsOf(line.LineText);
        Gift& gift = gifts.emplace_back();
        if (row.size() <= items.size())
            throw std::runtime_error(fmt::format("line {} has fewer than {} cells. No gift was changed", gifts.size(), items.size() + 1));
        gift.shopItemId = row[items.size()];
        for (size_t i = 0; i < items.size(); ++i)
        {
            if (int count = 0; FromText(count, row[i]))
                gift.rewards.push_back(
                    RewardInfo::Create(std::string(items[i]), items[i] == ItemId::HeartInfinite ? count * minutesOfLives : count));
            else if (!IsBlank(row[i]) && leftOut.empty())
                leftOut = fmt::format("\nLine {} gives no {}: \"{}\" is no number.", gifts.size(), items[i], row[i]);
        }
        gift.isBox = !gift.IsSold() && gift.rewards.size() > 1;
    }
    if (gifts.empty()) throw std::runtime_error(csvFile + " has no gifts");
    Table all{Gifts().notRepeatRewards, std::move(gifts)};
    const std::filesystem::path written = std::filesystem::path(csvFile).replace_filename("EndlessTreasureRewardContainer.json");
    WriteFile(written, WriteJson(ToJson(all)));
    Gifts() = std::move(all);
    return fmt::format("{} gifts are read. To ship them, take them over from {}{}", Gifts().repeatRewards.size(), written.string(),
                       leftOut);
}

// ---- in the lobby

/// A new season may have begun while the lobby was open, or the server has only now told the time. Nobody is to blame for a tap on the icon
/// of one that has just ended.
void EndlessTreasure::OpenMainPopup() const
{
    if (Phase() != SeasonPhase::Running)
    {
        Q7NLogger::LogWarning("현재 진행중인 시즌이 없습니다.");
        return SideBarController::RedrawAll();
    }
    Instance().TryResetSeasonIndex();
    PopupUtility::Show<EndlessTreasurePopup>();
}

Task<> EndlessTreasure::ShowDuePopups()
{
    Q7NLogger::Log("Called EndlessTreasureHelper:ShowPopupIfCan()");
    if (Phase() == SeasonPhase::Running && !BasePopupHandler::HaveEverSeen("EndlessTreasurePopup") && Invitations::TakeTurn())
        co_await PopupUtility::ShowAsync<EndlessTreasurePopup>();
}

namespace
{

EndlessTreasure trail;
const ListEntry laysTheTrail(Lobby::AfterSetup, Lobby::Setup::Views, [] { trail.TryResetSeasonIndex(); });
const ListEntry takesTheBeginnersPlace(BeginnerBundleController::GivesWayTo, 10, [] { return trail.Season.Current().has_value(); });

/// Whoever buys the gift that is next goes on, even if it arrives when the game was closed meanwhile.
struct SoldGift
{
    std::string_view id;
    ListEntry<decltype(StoreSystem::Bought)> movesOn{StoreSystem::Bought, id, [id = id](auto&) { trail.OnBought(id); }};
};
const SoldGift soldGifts[]{{"treasuretrail1"}, {"treasuretrail2"}, {"treasuretrail3"}, {"treasuretrail4"}};

/// At five when a trail begins, and at one on the last day on which it is open.
class TrailPush final : public Q7NModule::PushCenter::PushBase
{
    Q7NModule::PushCenter::PushTiming PushTiming() const override { return Q7NModule::PushCenter::PushTiming::OnLoad; }
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        constexpr double evening = 17, afternoon = 13;
        if (Custom::PlayerInfo::HighestClearedLevelIndex() < trail.UnlockLevel) co_return;
        if (const std::optional<Season> next = trail.Season.Dates.Of(trail.Season.NextIndex(30)))
            co_yield PushInfoFactory::Create(PushMessageKey::EndlessTreasureStartSoon, next->start.Date().AddHours(evening));
        if (const std::optional<Season> current = trail.Season.Current())
            co_yield PushInfoFactory::Create(PushMessageKey::EndlessTreasureEndSoon, current->end.AddDays(-1).Date().AddHours(afternoon));
    }
};
const GamePushes::Entry<TrailPush> remindsOfTheTrail;

}
