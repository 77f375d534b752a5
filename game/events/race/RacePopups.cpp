#include "game/events/race/RacePopups.h"

#include "engine/text/AsWritten.h"
#include "game/app/ConstantText.h"
#include "game/data/SimpleSound.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/rewards/RewardBubble.h"
#include "game/ui/time/TextTimer.h"

namespace Custom
{

using enum Const::ConstantTextKey;

REGISTER(MerrikRaceEnterPopup)
REGISTER(RaceLine)
REGISTER(MerrikRaceProgressPopup)
REGISTER(BalloonRaceTutorialPopup)

// ---- joining

auto MerrikRaceEnterPopup::Samples() const -> std::vector<Sample>
{
    const auto cleared = [](int levels) { return [levels] { PlayerInfo::SetHighestClear(levels); }; };
    return {Sample(false, cleared(Race::UnlockLevel)), Sample(true, cleared(Race::UnlockLevel)), Sample(false, cleared(1))};
}

void MerrikRaceEnterPopup::OnWillEnter()
{
    timer->CountDown([] { return Race::Instance()->RemainTime(); });
    joinButton->SetText(Localized("Join"), Race::MinutesOfLives);
    Race::Instance()->Changed.Add(*this, &MerrikRaceEnterPopup::Redraw);
    if (!Race::Instance()->CurrentSeason()) Race::Instance()->Refresh().Start(); // a link may lead here first
    Redraw();
}

void MerrikRaceEnterPopup::Redraw()
{
    const Race& race = *Race::Instance();
    const bool isAfterAPrize = Param(), isOpen = race.IsJoinable() && (race.CanStart() || !race.IsUnlocked());
    description->SetText(Const::Text::GetLocalizedString(!isOpen         ? BalloonRaceIsClosed
                                                         : isAfterAPrize ? BalloonRaceRestart
                                                                         : BalloonRaceFirstStart));
    timer->GetNode().SetActive(isOpen);
    joinButton->GetNode().SetActive(isOpen && race.IsUnlocked() && !isAfterAPrize);
    againButton->SetActive(isOpen && race.IsUnlocked() && isAfterAPrize);
    lockButton->SetActive(isOpen && !race.IsUnlocked(), Race::UnlockLevel);
    closedButton->SetActive(!isOpen);
}

void MerrikRaceEnterPopup::OnClickJoin() { Join().Start(); }

Task<> MerrikRaceEnterPopup::Join()
{
    if (co_await Contest::AskForName() && co_await Race::Instance()->JoinFromScreen()) Close(true);
}

// ---- the balloons

float RaceLine::HeightAt(int score, int goal)
{
    constexpr float start = 150, belowTheFinish = 500, finish = 610;
    return score >= goal ? finish : std::lerp(start, belowTheFinish, std::max(float(score), 0.f) / float(goal));
}

void RaceLine::SetData(const Contest::Row& racer, int goal, int seenScore)
{
    constexpr float riseSeconds = 1.5f, countedAfter = 0.5f, interval = 0.05f;
    const int score = std::min(racer.Score, goal);
    prizes = Race::Instance()->RewardsFor(racer.Rank);
    playerName->SetText(AsWritten(racer.Name));
    ownPlate->SetActive(racer.IsMine());
    medal->GetNode().SetActive(!prizes.empty() && racer.Rank <= 3);
    if (medal->GetNode().IsActive()) medal->SetSprite(std::array{"MedalGold", "MedalSilver", "MedalBronze"}.at(size_t(racer.Rank - 1)));

    const auto place = [this](float height) { balloon->SetAnchoredPosition({0, height}); };
    count->SetText(std::to_string(seenScore));
    place(HeightAt(seenScore, goal));
    if (score <= seenScore) return;
    const float wait = interval * float(std::clamp(racer.Rank - 1, 0, 4));
    rise = Sequence::Make()
               .CallAt(wait, [] { SimpleSound::Play("race_balloon move_1"); })
               .Insert(wait, TweenValue(HeightAt(seenScore, goal), HeightAt(score, goal), riseSeconds, place).SetEase(EaseKind::InOutCubic))
               .CallAt(wait + countedAfter, [this, score]
    {
        count->SetText(std::to_string(score));
    }).SetTarget(*this);
}

void RaceLine::OnClickMedal()
{
    constexpr float scale = 0.8f, belowTheMedals = 280, farthestAside = 120;
    const Ptr<RewardBubble> bubble = RewardBubble::Show(prizes, {}, *GetNode().Parent(), {.localScale = scale, .isPointUp = true});
    Node& node = bubble->GetNode();
    node.SetLocalPosition(
        {std::clamp(GetNode().LocalPosition().x, -farthestAside, farthestAside), belowTheMedals - scale * node.Find("Body")->Size().y});
    bubble->SetFrontLayer();
}

// ---- the standings

auto MerrikRaceProgressPopup::Samples() const -> std::vector<Sample>
{
    const auto group = New<Contest::Group>(3600, false);
    for (const auto& [name, score] : std::initializer_list<std::pair<const char*, int>>{
             {"Apfelstrudel", 15}, {"Nougat", 12}, {"User123456", 9}, {"솜사탕", 4}, {"Bartholomew Biscuit", 0}})
    {
        Q7NPlatform::Merrik::LeaderboardValue value;
        value.userId = name;
        value.score = score;
        group->itemDatas.push_back(New<Contest::Row>(name, value, int(group->itemDatas.size()) + 1));
    }
    const auto ended = New<Contest::Group>(*group);
    ended->isOver = true;
    return {RaceStandings{group}, RaceStandings{ended, true}};
}

void MerrikRaceProgressPopup::OnWillEnter()
{
    Race& race = *Race::Instance();
    const Contest::Group& group = *Param().group;
    std::vector<Ref<Contest::Row>> racers = group.itemDatas;
    std::ranges::stable_partition(racers, &Contest::Row::IsMine); // he has the first balloon
    for (size_t i = 0; i < lines.size(); ++i)
    {
        lines[i]->GetNode().SetActive(i < racers.size());
        if (i >= racers.size()) continue;
        lines[i]->SetData(*racers[i], race.Goal(), std::min(race.SeenScores[racers[i]->UserId], race.Goal()));
        race.SeenScores[racers[i]->UserId] = racers[i]->Score;
    }
    description->SetText(Localized("RACE_GOAL", race.Goal()));
    timer->GetNode().SetActive(!group.isOver);
    timer->CountDown([] { return Race::Instance()->RemainTime(); });
    claimButton->SetActive(group.isOver && Param().hasPrize);
    playButton->SetActive(!group.isOver);
}

void MerrikRaceProgressPopup::OnDidEnter()
{
    if (Param().group->isOver && !Param().hasPrize) CloseSoon().Start();
}

Task<> MerrikRaceProgressPopup::CloseSoon()
{
    co_await Frame.Delay(2.2, WhileInUse());
    Close();
}

void MerrikRaceProgressPopup::OnClickInfo() { PopupUtility::Show<BalloonRaceTutorialPopup>(); }

}
