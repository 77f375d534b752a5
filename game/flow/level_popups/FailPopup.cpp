/*
 * Counts the lost level as a fail, shows its goals and turns the player's answers into the way on.
 * ShowFailPopup opens the popup, waits for its answer and, if that is yes, asks the level kind's
 * own question. The popup fills itself from CurrentGameData and reads its parameter only for
 * failure reports, so the lost level must still be the current one when it enters.
 */
#include "game/flow/level_popups/FailPopup.h"

#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/flow/level_popups/widgets/MissionsHolder.h"
#include "game/flow/level_popups/widgets/TitleHolder.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelLife.h"
#include "game/levels/PlayerInfo.h"
#include "match3/model/IGameController.h"

using namespace Custom;

REGISTER(FailPopup)

Task<WayOn> FailPopup::ShowFailPopup(GameEndResult gameEndResult, Cancellation::Token whileInLevel)
{
    const Ref<PlayPageParam> level = gameEndResult.playPageParam;
    const WayOn home{.news = {.previousLevelIndex = level->oneBasedLevelIndex}};
    const bool triesAgain = co_await PopupUtility::ShowAsync<FailPopup>(level);
    // The popup may outlast the level; throwing here keeps its answer from being used for a level
    // that is gone.
    whileInLevel.ThrowIfCancelled();
    if (!triesAgain) co_return home;

    const LevelKind kind = LevelKind::Of(level->LevelPlayMode);
    // A kind without a question of its own counts as a yes.
    const bool plays = !kind.AskToPlay || co_await kind.AskToPlay(level->oneBasedLevelIndex);
    whileInLevel.ThrowIfCancelled();
    // Both ways carry the lost level's index as news; only the first also names a level to play.
    co_return plays ? WayOn{.level = level->Anew(), .news = home.news} : home;
}

auto FailPopup::Samples() const -> std::vector<Sample>
{
    return {PlayPageParam::OfLevel(1), Sample(PlayPageParam::OfLevel(1), [] { PretendLeft(3); }),
            Sample(PlayPageParam::OfLevel(1), [] { LevelLife::Begin(); })};
}

void FailPopup::OnWillEnter()
{
    SimpleSound::Play("fail");
    Try("FailPopup.OnWillEnter", [this]
    {
        // Stands before the badge, so that trouble with hanging it cannot cost the count.
        FailCount::Add(CurrentGameData::Kind().RecordOf(CurrentGameData::LevelIndex()));
        badge.HangIn(GetNode());
        badge.Appear().Start();
    });
    Try("FailPopup.UpdatePopup", [this] { UpdatePopup(CurrentGameData::LevelIndex()); });
}

void FailPopup::Try(std::string_view place, const std::function<void()>& step) const
{
    const auto words = [&](const std::exception& failure)
    {
        // Without a parameter the report says that it was no event.
        const bool isEvent = Param() && !LevelKind::Of(Param()->LevelPlayMode).isOfTheMap;
        return Format("{0} | Event_{1} | {2}", ShortName(typeid(failure)), isEvent, CallStack(failure));
    };
    Guard([&] { ReportFailure(std::string(place), step, words); });
}

void FailPopup::UpdatePopup(int currentLevelIndex)
{
    titleHolder->UpdateLevelTitle(CurrentGameData::Kind().ShownNumber(currentLevelIndex));
    const auto level = CurrentGameData::Controller();
    missionsHolder->UpdateMissions(level);
    Node& goals = missionsHolder->GetNode();
    constexpr float room = 4, largest = 1.5f; // in goals of their own size
    // Two goals would get 4 / 2 = 2 and are held at 1.5, four get 1, five get 0.8. With no goals
    // the float division gives infinity, and the cap still holds.
    goals.SetScale(std::min(room / float(goals.Children().size()), largest));
    wordsText->SetKey(level && WasClose(*level) ? "FAIL_TITLE" : "FAIL_TITLE_FAR");
}

void FailPopup::OnClickQuit() { Close(false); }

// Waits until the popup has gone, so the goals stay in view while it leaves.
void FailPopup::OnDidLeave() { missionsHolder->Clear(); }
