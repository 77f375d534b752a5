#include "game/modes/match3d/Match3DLevelPage.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Template.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "game/modes/match3d/Match3DPopups.h"
#include "game/modes/match3d/SweetWeekend.h"
#include "game/ui/EffectHandler.h"
#include "platform/lives/HeartSystemHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::Core::ScreenMultiLock;

REGISTER(SweetPlace)
REGISTER(Match3DLevelPage)

static const ListEntry levelsOfTheWeekend(SwitchSceneManager::Pages, PageType::Match3DLevel, []
{ return PageRoute{.pageName = "Match3DLevelPage", .Music = [] { return Match3DPlayPage::Music; }}; });

// ---- a place in the box

void SweetPlace::Draw(int level, std::string_view icon, int cleared)
{
    number->SetText(std::to_string(level + 1));
    number->GetNode().SetActive(level >= cleared);
    sweet->SetSprite(std::string(icon));
    sweet->GetNode().SetActive(level < cleared);
    glow->SetActive(level == cleared);
}

void SweetPlace::Fill()
{
    number->GetNode().SetActive(false);
    glow->SetActive(false);
    sweet->GetNode().SetActive(true);
    sweet->GetNode().SetScale(0);
    ScaleTo(sweet->GetNode(), 1, 0.4f).SetEase(EaseKind::OutBack);
    SimpleSound::Play("claim_btn");
}

// ---- the page

auto Match3DLevelPage::Samples() const -> std::vector<Sample>
{
    return {Sample({}, [] { SweetWeekend::Instance().HasSeenLesson = true; })};
}

void Match3DLevelPage::OnWillEnter()
{
    const int cleared = SweetWeekend::Instance().Cleared();
    if (seen != cleared - 1) seen = cleared; // only the last win is played
    Draw(seen);
    SimpleSound::PlayBGM(Match3DPlayPage::Music);
}

void Match3DLevelPage::OnWillLeave()
{
    SimpleSound::StopBGM(1);
    GainAnimateHelper::ClearCachedRewardInfos(SeasonEvent::Origin);
}

void Match3DLevelPage::Draw(int cleared)
{
    constexpr int columns = 4;
    constexpr float width = 138, height = 138;
    const SweetWeekend& event = SweetWeekend::Instance();
    const Ref<Template> look = Template::Named("SweetPlace");
    for (int i = 0; i < SweetWeekend::LevelCount; ++i)
    {
        if (int(places.size()) == i)
        {
            Node& made = *look->Make(&*box);
            made.SetAnchoredPosition({(float(i % columns) - 1.5f) * width, (2 - float(i / columns)) * height, 0});
            places.push_back(made.Get<SweetPlace>());
        }
        places[size_t(i)]->Draw(i, Match3D::Level::Load(event.FirstLevel() + i).goals.at(0).Icon(), cleared);
    }
    for (int i = 0; i < int(chests.size()); ++i)
    {
        const bool isHis = i < event.Chests().StepAt(cleared);
        chests[size_t(i)]->Draw(event.Chests(), i);
        chests[size_t(i)]->GetNode().SetActive(!isHis);
        ticks[size_t(i)]->SetActive(isHis);
    }
    progress->UpdateBarAsync(cleared, SweetWeekend::LevelCount, 0).Start();
    level->SetText(Localized("LEVEL_NUMBER", std::min(cleared + 1, SweetWeekend::LevelCount)));
    playButton->SetActive(cleared < SweetWeekend::LevelCount);
}

Task<> Match3DLevelPage::Greet()
{
    SweetWeekend& event = SweetWeekend::Instance();
    if (!event.HasSeenLesson())
    {
        event.HasSeenLesson = true;
        co_await PopupUtility::ShowAsync<Match3DEventTutorialPopup>();
    }
    if (seen == event.Cleared()) co_return;
    seen = event.Cleared();
    co_await ShowWin();
    if (!event.IsComplete()) co_return;
    co_await PopupUtility::ShowAsync<Match3DInfoPopup>(Match3DNews::Complete);
    SwitchSceneManager::SwitchPage(PageType::Level);
}

/// The sweet comes into the box, the bar moves on, and a chest that was reached opens.
Task<> Match3DLevelPage::ShowWin()
{
    const int cleared = seen;
    const RewardLadder& chests = SweetWeekend::Instance().Chests();
    {
        const ScreenMultiLock lock;
        co_await Frame.Delay(0.5, WhileInUse());
        const Node& place = places.at(size_t(cleared - 1))->GetNode();
        places.at(size_t(cleared - 1))->Fill();
        co_await Frame.Delay(0.3, WhileInUse());
        const Vector3 goal = progress->GetNode().Position();
        if (const auto trail = EffectHandler::CreateEffect("Match3DEventLeveTrail", place.Position()))
            co_await MoveTo(trail->GetNode(), goal, 0.8f).SetEase(EaseKind::InOutQuad).Ended();
        EffectHandler::CreateEffect("Match3DEventLeveTrailGoal", goal);
        PunchScale(progress->GetNode(), {0.15f, 0.15f, 0}, 0.2f, 1);
    }
    co_await progress->UpdateBarAsync(cleared, SweetWeekend::LevelCount, 0.7f);
    if (const int before = chests.StepAt(cleared - 1); before < chests.StepAt(cleared))
        co_await EventStartRewardPopup::ShowBooked(
            {.title = "Rewards", .where = SeasonEvent::Origin, .chestRewards = chests.steps.at(size_t(before)).rewards});
    Draw(cleared);
    SimpleSound::Play("levelup");
}

void Match3DLevelPage::OnClickPlay()
{
    const int next = SweetWeekend::Instance().NextLevel();
    if (SweetWeekend::Instance().IsComplete()) return;
    if (!Q7NModule::HeartSystem::HeartSystemHelper::IsAnyHeart()) return PopupUtility::Show<HeartPurchasePopup>();
    SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{next, Match3D::Level::Load(next)});
}

void Match3DLevelPage::OnClickLesson() { PopupUtility::Show<Match3DEventTutorialPopup>(); }

Task<> Match3DLevelPage::GoBack()
{
    const bool isOver = SweetWeekend::Instance().Season.Owing().has_value();
    if (isOver && !co_await PopupUtility::ShowAsync<Match3DInfoPopup>(Match3DNews::Over)) co_return;
    SwitchSceneManager::SwitchPage(PageType::Level);
}

}
