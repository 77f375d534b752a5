#pragma once

#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameView.h"
#include "game/play/BoardPage.h"

class MiniGame;

/// Plays a mini game against its clock: the templates "MiniGamePage" and "MiniGame2Page" are its two screens.
class MiniGamePage : public Custom::BoardPage
{
    DESCRIBE(MiniGamePage, Custom::BoardPage, ClearGame, WinGame, FailGame, AddTenSeconds, GoToEditor)

public:
    static inline int EnterCount = 0; // since the program started

    std::string GetName() const override { return GetNode().Name(); } // one class for two pages
    void OnWillEnter() override;
    void OnEscape() override;
    std::vector<Sample> Samples() const override;
    void OnGameEnd(Custom::GameEndResult result) override;

    // ---- for testers; they do nothing for others
    void ClearGame(); // wins the part that is played
    void WinGame(); // whatever parts are left
    void FailGame();
    void AddTenSeconds();
    void GoToEditor(); // as from a game that was begun there: nothing is booked

    Ptr<MiniGameController> Controller() const { return Board().As<MiniGameController>(); }
    MiniGameView& GameView() const { return dynamic_cast<MiniGameView&>(BoardView()); }

protected:
    Ref<Gildrake::PlayGameController> CreateController() override;
    void StartLevel() override { BeginWithLesson(WhileInLevel()).Start(); }
    Task<bool> ShowEnd(Custom::GameEndResult result, Cancellation::Token token) override;
    Task<bool> AskToLeave() override;
    int Fails() const override;
    void OnBooked(const Custom::GameEndResult& result) override;
    void OnUpdate() override;

private:
    MiniGame& Game() const;
    Task<> BeginWithLesson(Cancellation::Token token);
    void PassTime();
    Task<> EndTime(Cancellation::Token token);
    bool IsInTestersHands() const; // and a game is on

    int questions = 0; // whether to leave, that are open
};
