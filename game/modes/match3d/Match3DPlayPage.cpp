#include "game/modes/match3d/Match3DPlayPage.h"

#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/GameEndResult.h"
#include "game/levels/LevelKind.h"
#include "game/modes/match3d/Ability.h"
#include "game/modes/match3d/Match3DContinuePopup.h"
#include "game/modes/match3d/Match3DEventController.h"
#include "game/modes/match3d/Match3DPlayTutorialPopup.h"
#include "game/modes/match3d/Match3DPopups.h"
#include "game/modes/match3d/SizeData.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/rewards/Stake.h"
#include "platform/lives/HeartSystemHelper.h"

namespace Custom
{

using Match3D::PlayController;
using Q7NModule::HeartSystem::GainFrom, Q7NModule::HeartSystem::HeartSystemHelper;

REGISTER(Match3DPlayPage)

static const ListEntry readsTheSizes(Director::Modules, Director::Module::Match3D, [] { Match3D::SizeDataLoader::Data(); });

/// What is played here.
static const ListEntry boxesOfSweets(LevelKind::All, LevelPlayMode::Match3D, []
{
    return LevelKind{.page = PageType::Match3DPlay,
                     .home = PageType::Match3DLevel,
                     .StageName = [](const PlayPageParam& level)
    { return fmt::format("005_ZOZIRIRID/005_ZOZIRIRID/{0}", level.oneBasedLevelIndex - 1); },
                     .Pay = [] { LevelLife::Pay(); },
                     .GiveBack = [] { HeartSystemHelper::GainHeart(1, GainFrom::Unknown); },
                     .hasBonusTime = false,
                     .BookWin = [](const GameEndResult&)
    { NameFailure("Match3DEventController.OnClearLevel : ", [] { Match3DEventController::Instance().OnClearLevel(); }); }};
});

static LevelKind Kind() { return LevelKind::Of(LevelPlayMode::Match3D); }

static const ListEntry match3DPlayRoute(SwitchSceneManager::Pages, PageType::Match3DPlay, []
{ return PageRoute{.pageName = "Match3DPlayPage", .sceneName = "Match3DPlayScene", .Music = [] { return Kind().music; }}; });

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
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayPage.OnWillEnter");
    CurrentGameData::Reset();
    CurrentGameData::End(); // the last level may have had music of its own
    CurrentGameData::PlaySceneHandler = static_cast<IPlaySceneHandler*>(this);
    Start();
}

void Match3DPlayPage::OnDidEnter() { LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayPage.OnDidEnter"); }

void Match3DPlayPage::Start()
{
    EndAttempt();
    attempt.Renew();
    continues = 0;
    if (!Param().isFromEdit) Match3DEventController::Instance().OnStartLevel();
    LevelLife::Begin(Param().isFromEdit); // it is paid when the sweets have dropped
    controller = New<PlayController>(Param().level, *view);
    controller->Won.Add(*this, &Match3DPlayPage::OnWon);
    controller->Lost.Add(*this, &Match3DPlayPage::OnLost);
    view->Show(*controller, Param().LevelInEpisode() + 1, Param().index != 0);
    Guard([&] { StartLog(); });
    SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
    DropAndBegin(attempt.GetToken()).Start();
}

/// Who leaves before he has got what he has paid for has his coins again.
void Match3DPlayPage::EndAttempt()
{
    attempt.Cancel();
    lastFlight.reset();
    if (std::exchange(hasPaid, false)) GameSave::Stake::GiveBack();
}

Task<> Match3DPlayPage::DropAndBegin(Cancellation::Token token)
{
    co_await view->Drop();
    // Who asks meanwhile whether to leave is told that it costs nothing: so it does until he has answered.
    co_await Frame.Until([this] { return !SwitchSceneManager::OnLoading && questions == 0; }, token);
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayPage.StartGame");
    if (!Param().isFromEdit) Kind().Pay();
    settings->UpdateSettingsButtons(false, false);
    if (Param().index == 0) controller->QueueStep([this, token] { return Teach(token); }, true);
    controller->Begin();
}

/// On the very first level. What the player has opened during the drop, or a call just now, must not lie under the lesson.
Task<> Match3DPlayPage::Teach(Cancellation::Token token)
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DFirstLevelTutorial.Activate Start");
    co_await Frame.Until(PopupUtility::IsNoPopup, token);
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Delay(0.5, token);
    }
    for (const auto about : {Match3DLesson::About::Taps, Match3DLesson::About::Goals})
    {
        settings->UpdateSettingsButtons(false, false);
        co_await PopupUtility::ShowAsync<Match3DPlayTutorialPopup>(Match3DLesson{about, controller, view});
        token.ThrowIfCancelled();
    }
    LogHelper::SendVerboseLog("ZozirIrid.Match3DFirstLevelTutorial.Activate End");
}

/// The rules go on whatever lies over the level, so that a win counts at once: only the countdown waits for the player. When the time is
/// out, the screen is locked until the last sweet has landed.
void Match3DPlayPage::OnUpdate()
{
    if (!controller) return;
    const bool isCovered = settings->IsSettingOn() || PopupUtility::CurrentPopup() || questions > 0;
    controller->SetPaused(PlayController::Pause::Panel, isCovered);
    controller->Update(Frame.Delta);
    if (controller->GetState() != PlayController::State::Running || !controller->IsTimeOut()) lastFlight.reset();
    else if (!lastFlight) lastFlight.emplace();
    if (!isCovered) view->UpdateHint(Frame.Delta);
    else if (!PopupUtility::CurrentPopup().As<Match3DPlayTutorialPopup>()) view->OnInputNotAvailable();
}

void Match3DPlayPage::OnPause(bool isPaused)
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayPage.OnApplicationPause");
    if (!isPaused || IsGameEnd() || controller->IsTimeOut()) return; // nobody could close it while the screen is locked
    if (!settings->IsSettingOn() && !PopupUtility::CurrentPopup()) settings->OnClickSettingButton();
}

/// Only into the menu: the way out of it are its buttons.
void Match3DPlayPage::OnEscape()
{
    if (!settings->IsSettingOn()) settings->OnClickSettingButton();
}

void Match3DPlayPage::OnWillLeave()
{
    EndAttempt();
    DropLog();
    view->Clear();
    SimpleSound::StopBGM();
    CurrentGameData::Reset();
    LevelLife::End();
}

// ---- its end

/// Whoever looks into the menu while the last sweet flies hears of the end once he has closed it. If he asks whether to leave, that is his
/// answer; the question may still be loading.
Task<> Match3DPlayPage::CloseWhatIsOpen(Cancellation::Token token)
{
    co_await Frame.Until([this] { return !settings->IsSettingOn(); }, token);
    const Q7NModule::Core::ScreenMultiLock lock;
    while (!PopupUtility::IsNoPopup())
    {
        PopupUtility::CloseAll();
        co_await Frame.Next(token);
    }
}

/// What a win is worth is his in this frame; all else only shows it.
void Match3DPlayPage::OnWon()
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayPage.EndGame");
    Kind().GiveBack();
    if (!Param().isFromEdit) Kind().BookWin(GameEndResult());
    Guard([&] { EndLog(true); });
    Celebrate(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::Celebrate(Cancellation::Token token)
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await Frame.Until([this] { return !view->IsArranging(); }, token);
        co_await Frame.Delay(0.5, token);
    }
    co_await CloseWhatIsOpen(token);
    if (token.IsCancelled()) co_return;
    SimpleSound::StopBGM();
    co_await PopupUtility::ShowAsync<Match3DClearPopup>(Param().LevelInEpisode());
    if (!token.IsCancelled()) Leave();
}

void Match3DPlayPage::OnLost()
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayPage.EndGame");
    OfferContinue(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::OfferContinue(Cancellation::Token token)
{
    const Match3D::Defeat reason = controller->WhyLost();
    co_await CloseWhatIsOpen(token);
    if (token.IsCancelled()) co_return;
    SimpleSound::StopBGM();
    continues = std::min(continues + 1, 3);
    if (co_await PopupUtility::ShowAsync<Match3DContinuePopup>({reason, continues, controller->SecondsShown()}))
    {
        if (token.IsCancelled()) co_return GameSave::Stake::GiveBack();
        hasPaid = true;
        SimpleSound::PlayBGM(BgmNameHelper::GetPlayBgm());
        if (clearInfoLogger) clearInfoLogger->OnContinue();
        controller->QueueStep([this, reason, token] { return GiveWhatWasPaidFor(reason, token); });
        controller->ContinueGame();
        co_return;
    }
    if (token.IsCancelled()) co_return;
    if (!Param().isFromEdit) Match3DEventController::Instance().OnFailLevel();
    Guard([&] { EndLog(false); });
    const bool wantsToRetry = co_await PopupUtility::ShowAsync<Match3DFailPopup>(Param().LevelInEpisode());
    if (token.IsCancelled()) co_return;
    if (wantsToRetry) Start();
    else Leave();
}

/// All that has led to the defeat is mended, once nothing hides it.
Task<> Match3DPlayPage::GiveWhatWasPaidFor(Match3D::Defeat reason, Cancellation::Token token)
{
    constexpr double seconds = 30;
    const Ref<PlayController> level = controller;
    co_await Frame.Until(PopupUtility::IsNoPopup, token);
    if (reason.isTrayFull) co_await level->UseAbility(New<Match3D::ClearAllAbility>(Match3D::Tray::SlotCount));
    if (reason.isTimeOver) co_await level->UseAbility(New<Match3D::AddTimerAbility>(seconds));
    if (token.IsCancelled()) co_return;
    hasPaid = false;
    GameSave::Stake::Settle();
}

Task<> Match3DPlayPage::AskToQuit()
{
    const Underway question(questions);
    const Cancellation::Token token = attempt.GetToken();
    if (!co_await PopupUtility::ShowAsync<Match3DQuitPopup>() || token.IsCancelled()) co_return;
    SimpleSound::StopBGM();
    Leave();
}

void Match3DPlayPage::Leave()
{
    if (Param().isFromEdit) return SwitchSceneManager::SwitchPage(PageType::Match3DLevelEdit);
    SwitchSceneManager::SwitchPage(Match3DEventController::Instance().HasJoined() ? Kind().home : PageType::Level);
}

}
