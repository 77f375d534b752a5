#include "game/modes/match3d/Match3DPlayPage.h"

#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/levels/GameEndResult.h"
#include "game/levels/LevelKind.h"
#include "game/modes/match3d/Match3DContinuePopup.h"
#include "game/modes/match3d/Match3DPlayTutorialPopup.h"
#include "game/modes/match3d/Match3DPopups.h"
#include "game/modes/match3d/SweetWeekend.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/rewards/Stake.h"
#include "platform/lives/HeartSystemHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Match3D::PlayController;
using Q7NModule::HeartSystem::GainFrom, Q7NModule::HeartSystem::HeartSystemHelper;

REGISTER(Match3DPlayPage)

static const ListEntry match3DPlayRoute(SwitchSceneManager::Pages, PageType::Match3DPlay, []
{ return PageRoute{.pageName = "Match3DPlayPage", .Music = [] { return Match3DPlayPage::Music; }}; });

/// What is played here. A level that is tried out from the editor costs nothing, and counts for nothing.
static const ListEntry boxesOfSweets(LevelKind::All, LevelPlayMode::Match3D, []
{
    return LevelKind{.page = PageType::Match3DPlay,
                     .home = PageType::Match3DLevel,
                     .StageName = [](const PlayPageParam& level)
    { return fmt::format("005_ZOZIRIRID/005_ZOZIRIRID/{0}", level.oneBasedLevelIndex - 1); },
                     .music = Match3DPlayPage::Music,
                     .Pay = [] { HeartSystemHelper::UseHeart(1); },
                     .GiveBack = [] { HeartSystemHelper::GainHeart(1, GainFrom::Unknown); },
                     .hasBonusTime = false,
                     .isSaved = false,
                     .BookWin = [](const GameEndResult&) { SweetWeekend::Instance().CountWin(); }};
});

static LevelKind Kind() { return LevelKind::Of(LevelPlayMode::Match3D); }

auto Match3DPlayPage::Samples() const -> std::vector<Sample>
{
    Match3D::Level level{.seconds = 90};
    for (const char* kind : {"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G", "Zaf3_Bonbon_B", "Zaf3_Strawberry", "Zaf3_Pretzel"})
        level.objects.push_back({kind, 12});
    level.goals = {{"Zaf3_GummyBear_Y", 6}, {"Zaf3_Donut_P", 9}, {"Zaf3_Bonbon_B", 3}};
    return {Match3DPlayParam{7, level}};
}

// ---- an attempt

void Match3DPlayPage::OnWillEnter()
{
    CurrentGameData::Reset();
    CurrentGameData::PlaySceneHandler = static_cast<IPlaySceneHandler*>(this);
    Start();
}

void Match3DPlayPage::Start()
{
    attempt.Renew();
    continues = 0;
    controller = New<PlayController>(Param().level, *view);
    controller->Won.Add(*this, &Match3DPlayPage::OnWon);
    controller->Lost.Add(*this, &Match3DPlayPage::OnLost);
    view->Show(*controller, Param().LevelInEpisode() + 1, Param().index != 0);
    Guard([&] { StartLog(); });
    DropAndBegin(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::DropAndBegin(Cancellation::Token token)
{
    co_await view->Drop();
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    SimpleSound::PlayBGM(Music);
    if (!Param().isFromEdit) Kind().Pay();
    controller->Begin();
    if (Param().index == 0) co_await Teach(token);
}

/// On the very first level. The time waits for the player.
Task<> Match3DPlayPage::Teach(Cancellation::Token token)
{
    const Ref<PlayController> level = controller;
    level->SetPaused(PlayController::Pause::Step, true);
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(0.5, token);
    }
    for (const auto about : {Match3DLesson::About::Taps, Match3DLesson::About::Goals})
    {
        co_await PopupUtility::ShowAsync<Match3DPlayTutorialPopup>(Match3DLesson{about, level, view});
        token.ThrowIfCancelled();
    }
    level->SetPaused(PlayController::Pause::Step, false);
}

/// The rules go on whatever lies over the level: only its countdown waits for the player.
void Match3DPlayPage::OnUpdate()
{
    if (!controller) return;
    const bool isCovered = settings->IsSettingOn() || PopupUtility::CurrentPopup();
    controller->SetPaused(PlayController::Pause::Panel, isCovered);
    controller->Update(Frame.Delta);
    if (!isCovered) view->UpdateHint(Frame.Delta);
}

void Match3DPlayPage::OnPause(bool isPaused)
{
    const bool isPlaying = controller && controller->GetState() == PlayController::State::Running && !controller->IsBusy();
    if (isPaused && isPlaying && !settings->IsSettingOn() && !PopupUtility::CurrentPopup()) settings->UpdateSettingsButtons(true, false);
}

void Match3DPlayPage::OnEscape() { settings->OnClickSettingButton(); }

void Match3DPlayPage::OnWillLeave()
{
    attempt.Cancel();
    DropLog();
    view->Clear();
    SimpleSound::StopBGM(0.5f);
    CurrentGameData::Reset();
}

// ---- its end

/// What a win is worth is his in this frame; all else only shows it.
void Match3DPlayPage::OnWon()
{
    if (!Param().isFromEdit)
    {
        Kind().GiveBack();
        Kind().BookWin(GameEndResult());
    }
    Guard([&] { EndLog(true); });
    Celebrate(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::Celebrate(Cancellation::Token token)
{
    settings->UpdateSettingsButtons(false, false);
    SimpleSound::StopBGM(0.3f);
    co_await Frame.Until([this] { return !view->IsArranging(); }, token);
    co_await Frame.Delay(0.5, token);
    co_await PopupUtility::ShowAsync<Match3DClearPopup>(Param().LevelInEpisode());
    if (!token.IsCancelled()) Leave();
}

void Match3DPlayPage::OnLost()
{
    settings->UpdateSettingsButtons(false, false);
    SimpleSound::StopBGM(0);
    OfferContinue(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::OfferContinue(Cancellation::Token token)
{
    continues = std::min(continues + 1, 3);
    if (co_await PopupUtility::ShowAsync<Match3DContinuePopup>({controller->WhyLost(), continues}))
    {
        co_await Frame.Until([] { return PopupUtility::IsNoPopup(); }, token); // he has to see what he gets
        SimpleSound::PlayBGM(Music);
        if (clearInfoLogger) clearInfoLogger->OnContinue();
        co_await controller->Continue();
        GameSave::Stake::Settle(); // he has got what he paid for
        co_return;
    }
    if (token.IsCancelled()) co_return;
    Guard([&] { EndLog(false); });
    const bool wantsToRetry = co_await PopupUtility::ShowAsync<Match3DFailPopup>(Param().LevelInEpisode());
    if (token.IsCancelled()) co_return;
    if (wantsToRetry) Start();
    else Leave();
}

Task<> Match3DPlayPage::AskToQuit()
{
    const Cancellation::Token token = attempt.GetToken();
    if (co_await PopupUtility::ShowAsync<Match3DQuitPopup>() && !token.IsCancelled()) Leave();
}

void Match3DPlayPage::Leave()
{
    if (Param().isFromEdit) return SwitchSceneManager::SwitchPage(PageType::Match3DLevelEdit, std::optional(Param().index));
    SwitchSceneManager::SwitchPage(SweetWeekend::Instance().HasJoined() ? Kind().home : PageType::Level);
}

}
