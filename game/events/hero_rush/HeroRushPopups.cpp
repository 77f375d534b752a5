/*
 * Shows the rush to the player: the invitation, the standings while it runs and when it is over,
 * the prize and the rules. The main and the result popup hand their group to the same standings
 * view, which fills chests and list, follows what the shared HeroRush tells, and asks the service
 * itself when it has no rows. Taps are passed on to HeroRush, which joins, claims or finishes. A
 * view may be gone when such a wait ends, so loading and claiming check that before they go on.
 */
#include "game/events/hero_rush/HeroRushPopups.h"

#include "engine/core/Clock.h"
#include "engine/text/AsWritten.h"
#include "game/analytics/LogHelper.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/ConstantText.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/events/common/RulesLesson.h"
#include "game/lobby/rankings/RankingRow.h"
#include "game/lobby/teams/TeamInfoPopup.h"
#include "game/Prelude.h"
#include "game/ui/tutorial/Step.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

REGISTER(HeroRushJoinPopup)
REGISTER(HeroRushRewardChestView)
REGISTER(HeroRushStandings)
REGISTER(HeroRushMainPopup, {"Cheat", "AddBadge", "Clear a level"})
REGISTER(HeroRushResultPopup)
REGISTER(HeroRushGainItemPopup)
REGISTER(HeroRushTutorialPopup)

// ---- joining

auto HeroRushJoinPopup::Samples() const -> std::vector<Sample>
{
    return {Sample({}, [] { Contest::RememberSample("MerrikRush"); })};
}

/// Who gives no name joins under the one that the rankings made for him.
Task<> HeroRushJoinPopup::Join()
{
    // The flag is set before the wait, so one popup asks for the name at most once, and a further
    // tap goes straight on to joining.
    if (!std::exchange(wasAskedForName, true)) co_await Contest::AskForName();
    Close(co_await HeroRush::Instance()->JoinFromScreen());
}

// ---- the standings

void HeroRushRewardChestView::SetData(Ptr<const Contest::Row> row)
{
    plate->SetActive(bool(row));
    // Set before the return, so that a chest that lost its holder opens its bubble in the middle
    // again, not at the former holder's side.
    side = row && row->Rank == 2 ? ScreenSide::Left : row && row->Rank == 3 ? ScreenSide::Right : ScreenSide::Middle;
    if (!row) return;
    ownPlate->SetActive(row->IsMine());
    holder->SetText(AsWritten(row->Name));
    score->SetText(std::to_string(row->Score));
}

void HeroRushRewardChestView::ShowRewardBubble()
{
    const HeroRush& rush = *HeroRush::Instance();
    const RewardInfos prizes = rush.RewardsFor(rank);
    // Without a season an empty answer is no surprise, so only a known season earns the warning.
    if (rush.CurrentSeason() && prizes.empty()) Q7NLogger::LogWarning("the rush has no prize for place {}", rank);
    ShowPrizes(prizes, GetNode(), 100, side, {.fixedRowOrColumn = 5, .bubbleColor = BubbleColor::Purple});
}

void HeroRushStandings::OnCreated()
{
    list->Fill = [this](RankedRow& row, int index) { Fill(row, index); };
    list->Scrolled.Add(*this, &HeroRushStandings::OnScrolled);
    HeroRush::Instance()->Changed.Add(*this, [this]
    {
        // While nothing is told the old rows stay. Passing null on would empty the list and start
        // a load.
        const auto& told = HeroRush::Instance()->CurrentGroup();
        if (told && GetNode().IsActive()) Show(told);
    });
}

void HeroRushStandings::Show(Ref<Contest::Group> shown)
{
    // From here on the group is never null, which Fill and Load rely on.
    group = shown ? std::move(shown) : New<Contest::Group>(0, false);
    const auto& rows = group->itemDatas;
    // Each chest is set, also those beyond the rows: with two players the third chest gets null
    // and hides its plate.
    for (size_t i = 0; i < chests.size(); ++i) chests[i]->SetData(i < rows.size() ? rows[i].Get() : nullptr);
    lastTick = 0;
    // Ranks count from 1 and rows from 0, so the fifth player is row 4.
    list->Show({.count = int(rows.size()), .own = ContestResult{group, {}}.Rank() - 1});
    loading->SetActive(false);
    disconnected->SetActive(false);
    if (rows.empty()) Load().Start();
}

Task<> HeroRushStandings::Load()
{
    loading->SetActive(true);
    const Ref<Contest::Group> told = co_await Q7NPlatform::Merrik::MerrikHelper::GetLeaderboardData(*HeroRush::Instance());
    if (!IsAlive() || !group->itemDatas.empty()) co_return; // it has come by itself meanwhile
    loading->SetActive(false);
    const bool hasRows = told && !told->itemDatas.empty();
    disconnected->SetActive(!hasRows);
    // Only a group with rows goes back to Show. An empty one would start Load again, and so on
    // without end.
    if (hasRows) Show(told);
}

void HeroRushStandings::Fill(RankedRow& row, int index)
{
    const Ref<Contest::Row> data = group->itemDatas.at(size_t(index));
    auto& rival = dynamic_cast<RankingRow&>(row);
    rival.SetData(*data);
    if (data->IsMine() || !data->TeamInfo || !data->TeamInfo->HasTeam()) return;
    // The row's data is held by value, since the group may be replaced before the tap. The bubble
    // gets its own copy of the team's id, as it is tapped later still.
    row.WhenTapped = [this, data, &rival]
    { teamBubble->Show(rival.BadgePosition(), [id = data->TeamInfo->teamId] { TeamInfoPopup::OpenPopup(id, "ByMerrikRush").Start(); }); };
}

/// It ticks with each row that goes by.
void HeroRushStandings::OnScrolled()
{
    const float at = list->Table().Content().AnchoredPosition().y;
    // It measures from the last tick, in both directions. Were a row 100 high, a move from 0 to 95
    // would be silent, 130 would tick, and the next tick would come at 230 or at 30. A jump over
    // several rows in one call ticks once.
    if (std::abs(at - lastTick) < RankedRow::Size.y) return;
    lastTick = at;
    SimpleSound::Play("ranking");
}

/// For pictures.
static ContestResult SampleRush(int ownRank, RewardInfos prize = {})
{
    return ContestResult::Sample({{"Apfelstrudel", 42},
                                  {"Wilhelmina Butterscotch", 37},
                                  {"솜사탕", 35},
                                  {"Nougat", 33},
                                  {"User123456", 30},
                                  {"さくらもち", 22},
                                  {"Crème Brûlée", 17},
                                  {"Biscuit", 4}},
                                 ownRank, std::move(prize), true);
}

// ---- while it runs

auto HeroRushMainPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(SampleRush(5), []
    {
        HeroRush::KnowsTheRules = true;
        Contest::RememberSample("MerrikRush");
    })};
}

void HeroRushMainPopup::OnWillEnter()
{
    standings->Show(Param().standings);
    if (HeroRush::KnowsTheRules()) return;
    const std::string words = Const::Text::GetLocalizedString(Const::ConstantTextKey::HeroRushTutorial);
    // Only this callback marks the rules as known, so until it has run each opening points at the
    // button again.
    PointAtRules(*this, *infoButton, words, {0, 100}, [] { HeroRush::KnowsTheRules = true; }).Start();
}

void HeroRushMainPopup::OnClickInfo()
{
    UITutorial::SetTrigger(GetName());
    PopupUtility::Show<HeroRushTutorialPopup>();
}

Task<> HeroRushMainPopup::AddBadge()
{
    if (!Define::IsTesting()) co_return;
    const Q7NModule::Core::ScreenMultiLock lock;
    // The level is counted before the refresh, so that the standings asked for can already contain
    // it.
    co_await HeroRush::Instance()->ClearLevel();
    co_await HeroRush::Instance()->Refresh();
}

// ---- when it is over

auto HeroRushResultPopup::Samples() const -> std::vector<Sample> { return {SampleRush(2, {RewardInfo::Coin(100)}), SampleRush(8)}; }

/// For testers whose prize is missing.
static void LogWhatIsKnownOfThePrize()
{
    const HeroRush& rush = *HeroRush::Instance();
    const auto& season = rush.CurrentSeason();
    const std::optional<Contest::MyData> mine = rush.Mine();
    const std::string rankKey = mine ? std::to_string(mine->rank) : "";
    Q7NLogger::Log(
        "HeroRushResultPopup IsSeasonEnd: {}, CanClaim: HeroRushResultPopup, MyData?: {}, RewardDict?: {}, rankKey: {}, HasKey: {}",
        rush.GetState() == Contest::State::Finished, !mine, season ? WriteJson(ToJson(season->rewardInfo)) : "", rankKey,
        season ? fmt::to_string(season->rewardInfo.Contains(rankKey)) : "");
}

void HeroRushResultPopup::OnWillEnter()
{
    if (Define::IsTesting())
        Guard([]
        {
            ReportFailure("HeroRushResultPopup.ClaimRewards", LogWhatIsKnownOfThePrize, [](const std::exception& failure)
            { return fmt::format("Some exception occured but passed. {}", failure.what()); });
        });
    standings->Show(Param().standings);
    // Over with a prize, only the claim button shows, so he cannot pass it by with a close button.
    // Over without one, both close buttons show. While the rush still runs, or without standings,
    // just the small one does.
    const bool isOver = Param().standings && Param().standings->isOver, hasPrize = isOver && !Param().prize.empty();
    claimButton->SetActive(hasPrize);
    closeButton->SetActive(isOver && !hasPrize);
    smallCloseButton->SetActive(!hasPrize);
    const int rank = Param().Rank();
    // The season's own list decides: a second place without a prize is reported only if the season
    // names none for that place.
    if (isOver && !hasPrize && rank >= 1 && rank <= 3 && HeroRush::Instance()->RewardsFor(rank).empty()) // who has no points wins nothing
        LogHelper::SendAssertLog("HeroRushResultPopup.ClaimRewards", fmt::format("My Rank is {}, but cannot get reward...", rank));
}

Task<> HeroRushResultPopup::OnClickClaim()
{
    co_await HeroRush::Instance()->Settle();
    // The base's close is called on purpose. This class's own would start Finish as well, after
    // Settle has already dealt with the claim.
    if (IsAlive()) BasePopupHandler::OnClickClose();
}

void HeroRushResultPopup::OnClickClose()
{
    // Started and not awaited, so the popup closes at once while the claim and its confirmation go
    // on in HeroRush.
    HeroRush::Instance()->Finish().Start();
    BasePopupHandler::OnClickClose();
}

auto HeroRushGainItemPopup::Samples() const -> std::vector<Sample>
{
    const RewardInfos most{RewardInfo::Coin(200),     RewardInfo::HeartInfinite(120), RewardInfo::Line(1),
                           RewardInfo::Bomb(1),       RewardInfo::Rainbow(1),         RewardInfo::Hammer(1),
                           RewardInfo::HoneyStick(1), RewardInfo::HoneyBrush(1),      RewardInfo::MiniBomb(1)};
    // Two, one and nine prizes: the first two are drawn at scale 1.2, the last at 0.75.
    return {SampleRush(1, {RewardInfo::Coin(200), RewardInfo::HeartInfinite(120)}), SampleRush(3, {RewardInfo::HeartInfinite(30)}),
            SampleRush(1, most)};
}

/// Between the hero and the edge there is room for two large ones, or for rows of four small ones.
void HeroRushGainItemPopup::OnWillEnter()
{
    ContestPrizePopup::OnWillEnter();
    rewardDrawerHolder->GetNode().SetScale(rewards.size() > 2 ? 0.75f : 1.2f);
}

// The result is 0 to 3, one step for each of the four names given to the base. Up to four prizes
// give 0, five to eight give 1, exactly nine give 2, and ten or more give 3. The largest sample,
// with nine, gets 2.
size_t HeroRushGainItemPopup::Opening() const
{
    const size_t prizes = Param().prize.size();
    return prizes >= 10 ? 3 : prizes == 9 ? 2 : prizes >= 5 ? 1 : 0;
}

}
