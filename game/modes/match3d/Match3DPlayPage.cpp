#include "game/modes/match3d/Match3DPlayPage.h"

#include "game/app/SwitchSceneManager.h"
#include "game/data/SimpleSound.h"
#include "game/modes/match3d/Match3DPopups.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/rewards/Stake.h"
#include "platform/lives/HeartSystemHelper.h"

namespace Custom
{

using Match3D::PlayController;
using Q7NModule::HeartSystem::GainFrom, Q7NModule::HeartSystem::HeartSystemHelper;

REGISTER(Match3DPlayPage)

static constexpr std::string_view music = "zozir_irid_main_bgm";

static const ListEntry match3DPlayRoute(SwitchSceneManager::Pages, PageType::Match3DPlay,
                                        [] { return PageRoute{.pageName = "Match3DPlayPage", .Music = [] { return music; }}; });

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
    DropAndBegin(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::DropAndBegin(Cancellation::Token token)
{
    co_await view->Drop();
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, token);
    SimpleSound::PlayBGM(music);
    if (!Param().isFromEdit) HeartSystemHelper::UseHeart(1);
    controller->Begin();
}

/// The rules go on whatever lies over the level: only its countdown waits for the player.
void Match3DPlayPage::OnUpdate()
{
    if (!controller) return;
    controller->SetPaused(PlayController::Pause::Panel, settings->IsSettingOn() || PopupUtility::CurrentPopup());
    controller->Update(Frame.Delta);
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
    view->Clear();
    SimpleSound::StopBGM(0.5f);
    CurrentGameData::Reset();
}

// ---- its end

/// What a win is worth is his in this frame; all else only shows it.
void Match3DPlayPage::OnWon()
{
    if (!Param().isFromEdit) HeartSystemHelper::GainHeart(1, GainFrom::Unknown);
    Celebrate(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::Celebrate(Cancellation::Token token)
{
    settings->UpdateSettingsButtons(false, false);
    SimpleSound::StopBGM(0.3f);
    co_await Frame.Delay(0.5, token);
    co_await PopupUtility::ShowAsync<Match3DClearPopup>(Param().LevelInEpisode());
    if (!token.IsCancelled()) Leave();
}

void Match3DPlayPage::OnLost()
{
    settings->UpdateSettingsButtons(false, false);
    OfferContinue(attempt.GetToken()).Start();
}

Task<> Match3DPlayPage::OfferContinue(Cancellation::Token token)
{
    const int price = ContinuePrices[std::min(continues, int(std::size(ContinuePrices)) - 1)];
    ++continues;
    if (co_await PopupUtility::ShowAsync<Match3DContinuePopup>({controller->WhyLost(), price, std::min(continues, 3)}))
    {
        if (token.IsCancelled()) co_return;
        co_await controller->Continue();
        GameSave::Stake::Settle(); // he has got what he paid for
        co_return;
    }
    if (token.IsCancelled()) co_return;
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

/// To the levels of the event, if it is there.
void Match3DPlayPage::Leave()
{
    const bool hasLevels = !SwitchSceneManager::GetPageName(PageType::Match3DLevel).empty();
    SwitchSceneManager::SwitchPage(hasLevels ? PageType::Match3DLevel : PageType::Level);
}

}
