/*
 * Holds the race's popups, from joining to the prize. MerrikRaceEnterPopup lets the player join,
 * or passes him on if he already has. MerrikRaceProgressPopup gives each RaceLine a racer, and the
 * balloon climbs from the score in Race::SeenScores to the present one. Once the race is over, the
 * same popup either closes by itself or, with a prize, brings the island and its chest near.
 * BalloonRaceEndPopup then tells how it went and may start the next race. All of them read the one
 * Race instance.
 */
#include "game/events/race/RacePopups.h"

#include "engine/core/Clock.h"
#include "engine/text/AsWritten.h"
#include "game/analytics/LogHelper.h"
#include "game/app/ConstantText.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/ui/fitting/SimpleSafeArea.h"
#include "game/ui/MessageBoxAnim.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using enum Const::ConstantTextKey;

REGISTER(MerrikRaceEnterPopup)
REGISTER(BalloonRaceEndPopup)
REGISTER(RaceLine)
REGISTER(MerrikRaceProgressPopup, {"Cheat", "CheatClearLevel", "Clear a level"})
REGISTER(BalloonRaceRewardPopup)
REGISTER(BalloonRaceTutorialPopup)

constexpr std::array medals{"MedalGold", "MedalSilver", "MedalBronze"};

/// Where he is among the first three, else nothing.
static void ShowMedal(Image& image, int rank)
{
    // Ranks count from 1, so rank 2 takes the second medal. Callers pass 0 to hide the image.
    const bool hasOne = rank >= 1 && rank <= int(medals.size());
    image.GetNode().SetActive(hasOne);
    if (hasOne) image.SetSprite(medals.at(size_t(rank - 1)));
}

// ---- joining

static std::function<void()> Cleared(int levels)
{
    // Returned as a function, so that building the list of samples does not yet change the
    // player's progress.
    return [levels]
    {
        PlayerInfo::SetHighestClear(levels);
        Contest::RememberSample(Race::RaceKeyString);
    };
}

auto MerrikRaceEnterPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(false, Cleared(Race::Instance()->UnlockLevel)), Sample(true, Cleared(Race::Instance()->UnlockLevel)),
            Sample(false, Cleared(1)), false};
}

void MerrikRaceEnterPopup::OnWillEnter()
{
    joinButton->SetText(Localized("Join"), Race::MinutesOfLives);
    Race& race = *Race::Instance();
    // After the first Redraw only Changed redraws the popup. Load does not do so itself, so this
    // has to stand before it.
    race.Changed.Add(*this, &MerrikRaceEnterPopup::Redraw);
    Redraw();
    if (!race.CurrentSeason()) Load().Start(); // a link may lead here first,
    // Only a player who has not joined stays here. In any other state the next screen is started
    // first and then this one closes.
    if (race.GetState() == Contest::State::NotJoined) return;
    if (race.GetState() == Contest::State::Progressing) PopupUtility::Queue<MerrikRaceProgressPopup>({race.CurrentGroup(), {}});
    else race.Open().Start(); // he would lose the prize of the last one if he joined before he has it
    Close();
}

// OnWillEnter may have closed the popup while this waited; then no message is shown.
Task<> MerrikRaceEnterPopup::Load()
{
    using namespace Q7NPlatform::Merrik;
    co_await Race::Instance()->Refresh();
    if (IsAlive() && MerrikHelper::CurrentState() != MerrikState::Ready) MessageBoxAnim::Show(Contest::NoAnswer, 3000, 1);
}

// Exactly one of the three buttons shows: closed, locked, or join. The timer depends on the season
// alone, so it can stand beside the closed button.
void MerrikRaceEnterPopup::Redraw()
{
    const Race& race = *Race::Instance();
    const bool isOpen = race.IsJoinable();
    description->SetText(Const::Text::GetLocalizedString(!isOpen   ? BalloonRaceIsClosed
                                                         : Param() ? BalloonRaceRestart
                                                                   : BalloonRaceFirstStart));
    timer->SetActive(race.CurrentSeason().has_value());
    joinButton->GetNode().SetActive(isOpen && race.IsUnlocked());
    lockButton->SetActive(isOpen && !race.IsUnlocked(), race.UnlockLevel);
    closedButton->SetActive(!isOpen);
}

void MerrikRaceEnterPopup::OnClickJoin() { Join().Start(); }

// Without a name no join is tried. If either step fails, the popup stays open and he can press
// again.
Task<> MerrikRaceEnterPopup::Join()
{
    if (co_await Contest::AskForName() && co_await Race::Instance()->JoinFromScreen()) Close(true);
}

// ---- after a race

auto BalloonRaceEndPopup::Samples() const -> std::vector<Sample>
{
    const auto won = ContestResult::Sample({{"Nougat", 15}, {"Me", 15}, {"Biscuit", 9}}, 2, {RewardInfo::Coin(300)});
    return {Sample(won, Cleared(Race::Instance()->UnlockLevel)), ContestResult::Sample({{"Nougat", 15}, {"Me", 9}}, 2)};
}

void BalloonRaceEndPopup::OnWillEnter()
{
    const Race& race = *Race::Instance();
    // Without a prize he gets only the close button, even if a new race could be joined.
    const bool canGoOn = !Param().prize.empty() && race.IsJoinable() && race.CanJoin();
    int rank = Param().Rank();
    // The text below names his rank, so it needs a real one. With 5, ShowMedal hides the medal.
    if (canGoOn && rank < 1)
    {
        LogHelper::SendAssertLog("BalloonRaceEndPopup.ShowRestart", "myRank is Invalid!");
        rank = 5; // the last
    }
    winner->SetActive(!Param().prize.empty());
    others->SetActive(Param().prize.empty());
    ShowMedal(*medal, rank);
    place->SetText(std::to_string(rank));
    description->SetText(canGoOn ? Localized("BalloonRaceCanClaim", Contest::RankToString(rank))
                                 : Const::Text::GetLocalizedString(BalloonRaceIsClosed));
    startButton->SetActive(canGoOn);
    closeButton->SetActive(!canGoOn);
}

void BalloonRaceEndPopup::OnClickStart() { Start().Start(); }

/// He sees once more how it ended. The chest does not come again: he has emptied it.
void BalloonRaceEndPopup::OnClickGetReward()
{
    // The empty prize leads the standings into ShowJustEnding, which closes them by itself.
    PopupUtility::Queue<MerrikRaceProgressPopup>({Param().standings, {}});
    Close();
}

Task<> BalloonRaceEndPopup::Start()
{
    if (co_await Contest::AskForName() && co_await Race::Instance()->JoinFromScreen()) Close(true);
}

// ---- the balloons

float RaceLine::HeightAt(int score, int goal)
{
    // Scores below the goal spread over 206 to 600, and the goal itself jumps to 640, so 14 of 15
    // (about 574) is clearly not there yet. Scores below 0 stay at 206. The goal is tested first,
    // so 0 of 0 is never divided.
    constexpr float start = 206, belowTheFinish = 600, finish = 640;
    return score >= goal ? finish : std::lerp(start, belowTheFinish, std::clamp(float(score) / float(goal), 0.f, 1.f));
}

// Draws one racer, either at rest or climbing. If the race is over, the score is 0 or the last
// seen score is the same, he is put in his place at once. Otherwise a sequence lifts the balloon
// from the seen score to the new one.
void RaceLine::SetData(const Contest::Row& racer, int goal, std::optional<int> seenScore, bool isOver)
{
    constexpr float riseSeconds = 1.5f, countedAfter = 0.495f, interval = 0.05f;
    const int score = racer.Score, rank = racer.Rank;
    const auto place = [this](float height) { balloon->SetAnchoredPosition({0, height}); };
    const auto write = [this, goal](int points) { count->SetText(std::to_string(std::min(points, goal))); };
    prizes = Race::Instance()->RewardsFor(rank);
    // Coins go to the front; the rest keep their order.
    std::ranges::stable_partition(prizes, &RewardInfo::IsCoin);
    flight->Play("idle");
    playerName->SetText(AsWritten(racer.Name));
    ownPlate->SetActive(racer.IsMine());
    // A rank without prizes shows no medal, not even the first. A prize beyond third place shows
    // the gift instead.
    ShowMedal(*medal, prizes.empty() ? 0 : rank);
    gift->SetActive(!prizes.empty() && rank > int(medals.size()));
    // Doubled to avoid rounding: of 15, a score of 7 is not halfway and 8 is. The flip is also
    // what OnClickPrize reads to tell where the medal hangs.
    const bool isHalfway = 2 * score >= goal; // from there on his medal hangs below him, clear of the island
    for (const Weak<Node>& root : {progressRoot, textRoot}) root->SetScale({1, isHalfway ? -1.f : 1.f, 1});
    flag->SetActive(false);
    balloon->SetActive(true);

    // Empty for a racer not seen before: his count shows the present score at once, and the
    // balloon climbs from wherever it stands now.
    const std::optional<int> from = isOver || score <= 0 ? score : seenScore;
    write(from.value_or(score));
    if (from) place(HeightAt(*from, goal));
    if (from == score)
    {
        if (score >= goal && (isOver || score > 0)) ShowArrived(rank);
        return;
    }

    // First place starts at 0 s, second at 0.05 s, fifth and later at 0.2 s. The count below
    // ignores this wait, so all the numbers change together.
    const float wait = interval * float(std::clamp(rank - 1, 0, 4)); // they set off one after another
    Sequence& climb = Sequence::Make();
    climb.CallAt(wait, [this]
    {
        flight->Play("up", 0, 0.2f);
        SimpleSound::Play("race_balloon move_1");
    });
    climb.Insert(wait, TweenValue(balloon->AnchoredPosition().y, HeightAt(score, goal), riseSeconds, place).SetEase(EaseKind::InOutCubic));
    climb.CallAt(countedAfter, [write, score] { write(score); });
    // The first three land on the island. Who comes later is seen at its edge for this once.
    if (score >= goal && rank <= int(medals.size()))
    {
        RaiseFlag(rank);
        // RaiseFlag has already made the flag active. At no height it stays out of sight until the
        // balloon is up.
        flag->SetScale({1, 0, 1});
        flagBadge->GetNode().SetScale(0);
        climb.CallAt(riseSeconds, [this] { balloon->SetActive(false); });
        climb.Insert(riseSeconds, ScaleTo(*flag, 1, 0.5f));
        climb.Insert(riseSeconds, ScaleTo(flagBadge->GetNode(), 1, 0.3f));
    }
    climb.Call([this] { flight->Play("idle", 0, 0.3f); });
    rise = climb.SetTarget(*this);
}

/// It takes the place of his prize.
void RaceLine::RaiseFlag(int rank)
{
    ShowMedal(*medal, 0);
    flag->SetActive(true);
    ShowMedal(*flagBadge, rank);
}

// The same end as after a climb, but without motion. A racer beyond third place loses his balloon
// and gets no flag.
void RaceLine::ShowArrived(int rank)
{
    balloon->SetActive(false);
    if (rank > int(medals.size())) return;
    RaiseFlag(rank);
    flag->SetScale(1);
    flagBadge->GetNode().SetScale(1);
}

void RaceLine::LowerFlag(float delay) { ScaleTo(*flag, Axis::Y, 0, 0.3f).SetEase(EaseKind::InBack).SetDelay(delay); }

/// Those of one place at a time, for two seconds. They leave his balloon in sight.
void RaceLine::OnClickPrize()
{
    constexpr int mostColumns = 3; // a wider bubble over the second balloon would leave the screen
    constexpr float seconds = 2.2f; // it grows for 0.2 of them
    // The gift is tried first. Only a medal below a flipped balloon needs a bubble that points up.
    const bool isOnName = gift->IsActive(), isUnderBalloon = !isOnName && progressRoot->Scale().y < 0;
    Node& place = isOnName ? *gift : medal->GetNode();
    if (RewardBubble::IsOpenOn(place)) return;
    HidePrizes();
    // Set after HidePrizes, which still needs the old place to close the bubble there.
    toldOf = &place;
    ShowPrizes(
        prizes, place, 50, side,
        {.fixedRowOrColumn = mostColumns, .isPointUp = isUnderBalloon, .seconds = seconds, .closesAtPress = false, .isPunched = true});
}

// Shared by all lines, so it closes the bubble of whichever was pressed last. Before the first
// press there is nothing to close.
void RaceLine::HidePrizes()
{
    if (toldOf) RewardBubble::AbandonImmediate(*toldOf);
}

// ---- the standings

static ContestResult SampleRace(int ownRank, int best, RewardInfos prize = {}, bool isOver = false)
{
    return ContestResult::Sample({{"Apfelstrudel", best}, {"Nougat", 12}, {"User123456", 9}, {"솜사탕", 4}, {"Bartholomew Biscuit", 0}},
                                 ownRank, std::move(prize), isOver);
}

auto MerrikRaceProgressPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(SampleRace(3, 13), Cleared(30)), Sample(SampleRace(1, 15), Cleared(30)),
            SampleRace(1, 15, {RewardInfo::Coin(500)}, true)};
}

void MerrikRaceProgressPopup::OnWillEnter()
{
    if (!Param().standings)
    {
        LogHelper::SendAssertLog("MerrikRaceProgressPopup.OnWillEnter", "MerrikRaceData is null!!");
        return Close();
    }
    const bool isOver = Param().standings->isOver;
    // Comes before the endings, which move the lines that are filled here.
    SetData(*Param().standings);
    timer->SetActive(!isOver);
    playButton->SetActive(!isOver);
    tapToOpen->SetActive(false);
    over->SetActive(isOver && Param().prize.empty());
    if (isOver) (Param().prize.empty() ? ShowJustEnding() : ShowEndingWithReward()).Start();
}

void MerrikRaceProgressPopup::SetData(const Contest::Group& group)
{
    Race& race = *Race::Instance();
    // A copy, since the partition below would otherwise reorder the group's own list.
    std::vector<Ref<Contest::Row>> racers = group.itemDatas;
    // The code goes on after the message: the loop then hides every line and the top medal is
    // hidden too.
    if (racers.empty())
    {
        LogHelper::SendAssertLog("MerrikRaceProgressPopup.SetData", "Invalid leaderboardData | True | 0");
        MessageBoxAnim::Show(Contest::NoAnswer, 3000, 1);
    }
    std::ranges::stable_partition(racers, &Contest::Row::IsMine); // he has the first balloon
    for (size_t i = 0; i < lines.size(); ++i)
    {
        lines[i]->GetNode().SetActive(i < racers.size());
        if (i >= racers.size()) continue;
        // Read before the new score is stored below. Seen at 6 and now at 9, a balloon climbs from
        // 6 to 9; opened again, it finds 9 and stays still.
        const auto seen = race.SeenScores.find(racers[i]->UserId);
        const bool isNew = seen == race.SeenScores.end();
        lines[i]->SetData(*racers[i], race.Goal(), isNew ? std::nullopt : std::optional(seen->second), group.isOver);
        if (!group.isOver) race.SeenScores[racers[i]->UserId] = racers[i]->Score; // the next race begins at the bottom
    }
    // After the partition his own row is the first or not there at all, so one look is enough.
    const Ptr<Contest::Row> mine = racers.empty() || !racers[0]->IsMine() ? nullptr : racers[0].Get();
    ShowMedal(*topMedalImage, mine ? mine->Rank : 0);
    description->SetText(Localized("Beat {0} levels faster than others[newline]to win amazing rewards!", race.Goal()));
}

Task<> MerrikRaceProgressPopup::CheatClearLevel()
{
    if (!Define::IsTesting()) co_return;
    const Q7NModule::Core::ScreenMultiLock lock("Processing...");
    co_await Race::Instance()->CountLevel();
    // The popup may have closed or the group gone during the two waits, so both are checked before
    // drawing.
    if (co_await Race::Instance()->Refresh() && IsAlive() && Race::Instance()->CurrentGroup()) SetData(*Race::Instance()->CurrentGroup());
}

/// The flags go down, the balloons sink out of sight, the title rises out of it and the finish banner rolls up, to hang over it all, as
/// the island comes near with its chest.
Task<> MerrikRaceProgressPopup::ShowEndingWithReward()
{
    if (!Param().Mine())
    {
        LogHelper::SendAssertLog("MerrikRaceProgressPopup.ShowEndingWithRewardAsync", "myItemData is null!!");
        co_return Close();
    }
    // Held until the coroutine ends, so the invitation to tap appears just before input is free
    // again.
    const Q7NModule::Core::ScreenMultiLock lock;
    // The declared clips have to be in order of place, at least three of them. Rank 2 takes the
    // second, and a rank beyond 3 takes the third.
    box->Play(box.Declared().at(size_t(std::clamp(Param().Rank(), 1, 3) - 1)));
    // 0.7 s of delay and 0.3 s of folding end at 1 s, just when the playing area starts to sink.
    for (const Weak<RaceLine>& line : lines) line->LowerFlag(0.7f);
    // The last moves end at 2 s (1.2 + 0.8, and 1 + 1). The wait adds half a second, so the tap is
    // offered after 2.5 s.
    Tween& coming = Sequence::Make()
                        .Insert(1, MoveLocalTo(*playingArea, {0, -2000, 0}, 1).SetEase(Ease(EaseKind::InBack, 0.5f)))
                        .Insert(1, MoveAnchoredTo(*topSafeArea, Axis::Y, SimpleSafeArea::SizeDifferenceUp() + 200, 0.7f))
                        .Insert(1.2f, SizeTo(*flagRoot, {700, 0}, 0.8f).SetEase(EaseKind::InCirc))
                        .Insert(1.2f, ScaleTo(*island, 1.6f, 0.8f).SetEase(EaseKind::InOutQuad))
                        .Insert(1.25f, MoveAnchoredTo(*topBg, Axis::Y, 0, 0.6f).SetEase(EaseKind::InOutQuad))
                        .Insert(1.3f, MoveLocalTo(*island, {0, -100, 0}, 0.65f).SetEase(EaseKind::InOutQuad))
                        .Wait(0.5f)
                        .SetTarget(*this);
    approach = coming;
    co_await coming.Ended();
    if (IsAlive()) tapToOpen->SetActive(true);
}

Task<> MerrikRaceProgressPopup::ShowJustEnding()
{
    {
        // The inner block ends the lock before Close runs.
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(2.2, WhileInUse());
    }
    Close();
}

void MerrikRaceProgressPopup::OnClickInfo()
{
    RaceLine::HidePrizes(); // they would lie over it
    PopupUtility::Show<BalloonRaceTutorialPopup>();
}

void BalloonRaceTutorialPopup::OnWillEnter()
{
    SequentialTutorialPopup::OnWillEnter();
    // Set after the base has entered, so that this order is the one that stays.
    Canvas()->SetSortingOrder(30000);
}

// ---- the prize

auto BalloonRaceRewardPopup::Samples() const -> std::vector<Sample>
{
    const RewardInfos most{RewardInfo::Coin(500),     RewardInfo::HeartInfinite(30), RewardInfo::Line(1),
                           RewardInfo::Bomb(1),       RewardInfo::Rainbow(1),        RewardInfo::Hammer(1),
                           RewardInfo::HoneyStick(1), RewardInfo::HoneyBrush(1),     RewardInfo::MiniBomb(1)};
    return {SampleRace(1, 15, most, true),
            SampleRace(2, 15, {RewardInfo::Coin(300), RewardInfo::HeartInfinite(15), RewardInfo::Line(1)}, true),
            SampleRace(3, 15, {RewardInfo::HeartInfinite(15), RewardInfo::Hammer(1)}, true)};
}

/// Only the first three places have a chest that opens.
Task<> BalloonRaceRewardPopup::Arrive()
{
    // Not a coroutine itself: it hands on the base's task, or one that is already done, so the
    // caller can wait for either.
    if (Param().Rank() >= 1 && Param().Rank() <= int(medals.size())) return ContestPrizePopup::Arrive();
    LogHelper::SendAssertLog("BalloonRaceRewardChest.OpenChest", "Set Rank First!!");
    return Task<>::Done();
}

}
