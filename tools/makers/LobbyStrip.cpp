/*
 * Builds a strip of test buttons on the lobby's level page and holds what the buttons do. Once the
 * lobby has set up its views, ShowStrip makes the strip from a template and adds a button for each
 * answer of CheatElements::Strip, which other code can extend with entries of its own. A click
 * hands over the text of the one input field, which PlayLevel reads as a level number and the
 * other buttons here ignore.
 */
#include "engine/core/Words.h"
#include "engine/interface/InputField.h"
#include "engine/scene/Template.h"
#include "game/app/LevelRoad.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/survey/SurveyHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/account/TalvorHelper.h"
#include "platform/deep_link/DeepLinkLevelHelper.h"
#include "tools/editor/LevelFile.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;
using Q7NPlatform::Talvor::TalvorHelper;
using StripButton = CheatElements::StripButton;

/// It goes with the lobby's page.
static void ShowStrip()
{
    // LevelPage::Instance has to be set by now, which is why this hangs on the setup step of the
    // views.
    Node& view = LevelPage::Instance->EpisodeView().GetNode();
    // A view that has its strip already gets no second one.
    if (!Define::IsTesting() || view.FindBelow("LevelPageCheat")) return;
    const Ref<Node> strip = Template::Named("LevelPageCheat")->Make(view);
    const InputField* field = strip->GetBelow<InputField>(true);
    for (const StripButton& button : CheatElements::Strip.Answers())
    {
        const Ref<Node> node = Template::Named("StripButton")->Make(strip->Find("Buttons"));
        node->Find("Label")->Get<Text>()->SetText(button.name);
        // The click is copied, since button refers to an element of a list that ends with the
        // loop. The field is read at the press, so the text is what stands there then.
        node->Get<Button>()->Clicked.Add(*strip, [field, click = button.click] { click(field->Value()); });
    }
}

static const ListEntry showsTheStrip(Lobby::AfterSetup, Lobby::Setup::Views, ShowStrip);

// ---- what stands in it

static void PlayLevel(const std::string& typed)
{
    int level = 0;
    // Text that is not a number does nothing. A number out of range is moved to the nearest level:
    // 0 starts level 1, and with 3000 levels 5000 starts level 3000.
    if (FromText(level, Trim(typed))) NextToPlay::Ask(LevelPlayMode::Normal, std::clamp(level, 1, LevelEpisodeData::MaxLevel())).Start();
}

/// The level that the link has brought with which the game was opened: a trial, which costs and counts nothing.
static void PlayLinkedLevel(const std::string&)
{
    using Q7NPlatform::DeepLink::DeepLinkLevelHelper;
    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = DeepLinkLevelHelper::Level();
    level->levelString = DeepLinkLevelHelper::LevelData;
    level->fromEdit = level->fromLobby = level->hasOwnBoard = true;
    // The text came from outside the game, so it is tested as a level before anything is started
    // with it. The same message covers no link and an unusable one.
    if (LevelFile::IsLevel(CustomGameInitializer::Initializer(), level->levelString)) LevelRoad::Start(level);
    else MessageBoxAnim::ShowText("No link has brought a level", 4000, 2);
}

/// As if the player came back from the next level.
static void ClearNextLevel(const std::string&)
{
    // Asked before the progress is changed below, so that it tells what was on offer for the level
    // now being cleared.
    const auto next = NextToPlay::Choices.FirstAnswer();
    const bool wasOfferedAChallenge = next && next->theme == DynamicThemeHelper::Theme::ChallengeLevel;
    // With 41 as the highest cleared level, 42 is recorded as cleared and handed to the page as
    // the previous level, from which it goes on to the next.
    const int level = PlayerInfo::HighestClearedLevelIndex() + 1;
    PlayerInfo::UpdateFirstTryObject(level, true);
    // The progress is kept even when the page is not there; what falls away is the refresh.
    if (!LevelPage::Instance) return;
    const LevelPlayMode played = wasOfferedAChallenge ? LevelPlayMode::Challenge : LevelPlayMode::Normal;
    Q7NModule::Thimbrel::PageManager::Refresh(
        std::optional(LevelPageParameters{.previousLevelIndex = level, .goToNextLevel = true, .lastPlayMode = played}));
}

using Entry = decltype(CheatElements::Strip)::Entry;

static const Entry stripButtons[] = {
    {CheatElements::Strip, 10, [] { return StripButton{"Play", PlayLevel}; }},
    {CheatElements::Strip, 11, [] { return StripButton{"Linked", PlayLinkedLevel}; }},
    {CheatElements::Strip, 20, [] { return StripButton{"Clear next", ClearNextLevel}; }},
    {CheatElements::Strip, 30, [] { return StripButton{"Panel", [](const auto&) { Q7NModule::Fennix::FennixManager::OpenFennix(); }}; }},
    {CheatElements::Strip, 31, [] { return StripButton{"Slower", [](const auto&) { GameSpeed::SlowSpeed(); }}; }},
    {CheatElements::Strip, 32, [] { return StripButton{"Faster", [](const auto&) { GameSpeed::HastenSpeed(); }}; }},
    {CheatElements::Strip, 91, [] { return StripButton{"Reset survey", [](const auto&) { SurveyHelper::ResetSurvey(); }}; }},
    {CheatElements::Strip, 92,
     []
{
    return StripButton{"Log in again", [](const auto&)
    {
        // Does nothing while the login is ready, so pressing it then does not log in anew.
        if (!TalvorHelper::IsReady()) TalvorHelper::Init();
    }};
}},
};
