#pragma once

#include "game/app/Page.h"
#include "game/levels/CurrentGameData.h"
#include "game/modes/match3d/PlayView.h"
#include "platform/analytics/commonlog/ClearInfoLogger.h"
#include "ui_framework/input_locks/ScreenLock.h"

class SettingPlaySceneHandler;

namespace Custom
{

/// A level of the 3D mode, by its number in all episodes.
struct Match3DPlayParam
{
    static constexpr int LevelsOfEpisode = 20;

    int index = 0; // from 0
    Match3D::Level level;
    bool isFromEdit = false; // costs no life, and is none of the event's levels: a win would clear whichever comes next there

    int Episode() const { return index / LevelsOfEpisode; }
    int LevelInEpisode() const { return isFromEdit ? index : index % LevelsOfEpisode; } // a trial has the number that its maker knows
};

/// Runs a level of the 3D mode: the drop, the game, and what follows its end.
///     SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{0, level});
class Match3DPlayPage : public Page<Match3DPlayParam>, public IPlaySceneHandler
{
    DESCRIBE(Match3DPlayPage, CustomPageHandler, view, settings)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    void OnSwitchBegins() override { attempt.Cancel(); }
    void OnWillLeave() override;
    void OnEscape() override;
    std::vector<Sample> Samples() const override;

    void OnClickQuitGame() override { AskToQuit().Start(); }
    void GoToLevelPageForce() override { Leave(); }
    void ReplayGame() override { Start(); }
    void PlayLevelOf(Ref<PlayPageParam>) override {}
    bool IsGameEnd() const override { return !controller || controller->GetState() > Match3D::PlayController::State::Running; }

    Ptr<Match3D::PlayController> Controller() const { return controller; }

protected:
    void OnUpdate() override;
    void OnPause(bool isPaused) override;

private:
    void Start();
    void EndAttempt();
    Task<> DropAndBegin(Cancellation::Token token);
    Task<> Teach(Cancellation::Token token);
    Task<> GiveWhatWasPaidFor(Match3D::Defeat reason, Cancellation::Token token);
    Task<> CloseWhatIsOpen(Cancellation::Token token);
    void OnWon();
    void OnLost();
    Task<> Celebrate(Cancellation::Token token);
    Task<> OfferContinue(Cancellation::Token token);
    Task<> AskToQuit();
    void Leave();

    // ---- PlayLogs.cpp
    void StartLog();
    void EndLog(bool isWin);
    void DropLog();

    Weak<Match3D::PlayView> view;
    Weak<SettingPlaySceneHandler> settings;
    Ref<Match3D::PlayController> controller;
    Cancellation attempt; // what belongs to one start of the level ends with it
    std::optional<Q7NModule::Core::ScreenMultiLock> lastFlight; // while what has flown when the time ran out still does
    int questions = 0; // whether to leave
    int continues = 0;
    bool hasPaid = false; // for a continue, and has not got it yet
    Ref<Q7NModule::CommonLog::ClearInfoLogger> clearInfoLogger;
};

}
