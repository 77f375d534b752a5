#pragma once

#include "game/app/Page.h"
#include "game/modes/minigame/MiniGameController.h"
#include "game/modes/minigame/MiniGameView.h"
#include "game/play/TouchHandler.h"
#include "ui_framework/ScreenHandler.h"

class SettingPlaySceneHandler;

/// Plays a mini game: the templates "MiniGamePage" and "MiniGame2Page" are its two screens.
class MiniGamePage : public Page<Engine::Ref<Custom::PlayPageParam>>,
                     public Custom::IGameListener,
                     public Custom::IPlaySceneHandler,
                     public Q7NModule::Thimbrel::IAsyncInitializeOnEnter
{
    DESCRIBE(MiniGamePage, CustomPageHandler, background, gameView, settings, ClearGame, WinGame, FailGame, AddTenSeconds, GoToEditor)

public:
    static inline int EnterCount = 0; // of the first game's page, since the program started

    std::string GetName() const override { return GetNode().Name(); } // one class for two pages
    void OnWillEnter() override;
    Engine::Task<> OnWillEnterAsync() override;
    void OnSwitchBegins() override { level.Cancel(); }
    void OnWillLeave() override;
    void OnDidLeave() override;
    void OnEscape() override;
    std::vector<Sample> Samples() const override;

    // ---- what the board tells it
    void OnInitialize(Gildrake::IPlayGameController& controller) override {}
    bool IsFromEdit() const override { return Played() && Played()->fromEdit; }
    Engine::Ref<Engine::Sprite> GetMaskSprite() override { return nullptr; }
    void OnMove() override {}
    void OnEndMoveCamera() override {}
    void OnCombo(int comboCount) override {}
    void OnShuffle() override {}
    void OnContinueGame(int addMoveCount) override {}
    void OnGameEnd(Custom::GameEndResult result) override;

    // ---- what its menu and popups ask
    void OnClickQuitGame() override;
    void GoToLevelPageForce() override;
    void ReplayGame() override;
    void PlayLevelOf(Engine::Ref<Custom::PlayPageParam> param) override;
    bool IsGameEnd() const override { return isGameEnd; }
    bool IsLevelLoaded() const { return isLevelLoaded; }

    // ---- for testers; they do nothing for others
    void ClearGame(); // wins the part that is played
    void WinGame(); // whatever parts are left
    void FailGame();
    void AddTenSeconds();
    void GoToEditor();

    Engine::Ptr<MiniGameController> Controller() const { return controller; }
    MiniGameView& GameView() const { return *gameView; }

protected:
    void OnUpdate() override;
    void OnDestroyed() override { level.Cancel(); } // its scene may go without a word to it

private:
    Engine::Ptr<Custom::PlayPageParam> Played() const { return played ? played->param : nullptr; }
    const Custom::LevelKind& Kind() const { return played->kind; }
    bool IsFirstGame() const { return Kind().mode == Custom::LevelPlayMode::MiniGame; }

    Engine::Task<> StartGame();
    Engine::Task<> BeginWithLesson(Engine::Cancellation::Token token);
    void PassTime();
    bool IsInTestersHands() const; // and a game is on
    Engine::Task<> EndTime(Engine::Cancellation::Token token);
    Engine::Task<> EndGame(Custom::GameEndResult result, Engine::Cancellation::Token token);
    Engine::Task<> ShowEnd(bool hasWon);
    Engine::Task<> AskToLeave(Engine::Cancellation::Token token);
    void LetGoOfLevel();

    Engine::Weak<Engine::Image> background;
    Engine::Weak<MiniGameView> gameView;
    Engine::Weak<SettingPlaySceneHandler> settings;

    Engine::Ref<Custom::LevelPlay> played;
    Engine::Cancellation level; // what waits for something in it ends with it
    Engine::Ref<Custom::CustomGameInitializer> rules;
    Engine::Ref<MiniGameController> controller;
    Engine::Ref<Custom::TouchHandler> touchHandler;
    bool isLevelLoaded = false, isGameEnd = false;
    int questions = 0; // whether to leave, that are open
};
