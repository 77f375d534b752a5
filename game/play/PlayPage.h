#pragma once

#include "engine/drawing/Image.h"
#include "game/app/Page.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/TouchHandler.h"
#include "game/views/play/ICustomPlayGameView.h"
#include "ui_framework/ScreenHandler.h"

class BoosterHolder;
class BoosterMaskHandler;
class SettingPlaySceneHandler;

namespace Custom
{

/// Runs one level, from its loading to what follows its end.
class PlayPage : public Page<Ref<PlayPageParam>>,
                 public IGameListener,
                 public IUseBoosterListener,
                 public IPlaySceneHandler,
                 public Q7NModule::Thimbrel::IAsyncInitializeOnEnter
{
    DESCRIBE(PlayPage, CustomPageHandler, gameView, tapToSkipButton, tapToSkipText, backgroundImage, bgTopUi, settingPlayScene,
             boosterHolder, boosterMask, SkipBonusTime, OnClickQuitGame, ReplayGame)

public:
    Event<PlayGameController&> OnStartGame; // when a solver plays
    Event<const GameEndResult&> OnEndGame; // likewise
    Event<Tile&, Ability&> OnUseBooster; // on the first of the tiles that it takes

    // ---- the page
    void OnWillEnter() override;
    Task<> OnWillEnterAsync() override;
    void OnSwitchBegins() override { level.Cancel(); }
    void OnWillLeave() override;
    void OnDidLeave() override;
    void Hide() override;
    std::vector<Sample> Samples() const override;

    // ---- what the board tells it
    void OnInitialize(IPlayGameController& controller) override {}
    bool IsFromEdit() const override;
    Ref<Sprite> GetMaskSprite() override;
    void OnMove() override;
    void OnEndMoveCamera() override {}
    void OnCombo(int comboCount) override {}
    void OnShuffle() override {}
    void OnContinueGame(int addMoveCount) override;
    void OnGameEnd(GameEndResult result) override;
    Task<> UseBooster(PlayGameView& view, Ability& ability, std::vector<Tile*> tiles) override;

    // ---- what its buttons and popups ask
    void OnEscape() override;
    void OnClickQuitGame() override;
    void GoToLevelPageForce() override;
    void ReplayGame() override;
    void PlayLevelOf(Ref<PlayPageParam> param) override;
    void SkipBonusTime();
    Ptr<Custom::TouchHandler> TouchHandler() const { return touchHandler; }
    Ptr<CustomPlayGameController> Controller() const { return controller; }
    PlayGameView& GameView() const { return *gameView; }

    // ---- for developers
    void ClearGame();
    void FailGame();

    bool IsLevelLoaded() const { return isLevelLoaded; }
    bool IsGameEnd() const override { return now.isGameEnd; }

protected:
    void OnUpdate() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override;

private:
    Ptr<PlayPageParam> Param() const { return played ? played->param : nullptr; }
    const LevelKind& Kind() const { return played->kind; }
    int LevelIndex() const { return Param() ? Param()->oneBasedLevelIndex : 0; }
    ICustomPlayGameView& CustomView() const { return dynamic_cast<ICustomPlayGameView&>(*gameView); }

    // ---- the start
    void SetupUI();
    void ApplyParam();
    Task<> StartGameAsync();
    Task<> StartOrLeave();
    void Pay();
    void InitializeController();
    Task<> LoadGameData();
    Task<> PlayBgmAsync(Cancellation::Token token);
    Task<> StartBoostersAsync(Cancellation::Token token);
    Task<> ApplyStartBoosters(Cancellation::Token token);
    void OnChangedSelectBooster();

    // ---- the end
    Task<> EndGame(GameEndResult result, Cancellation::Token token);
    void BookWin(const GameEndResult& result);
    void SendNarrownessLog(const GameEndResult& result) const;
    Task<> WaitBonusTime(Cancellation::Token token);
    void UpdateDataWhenClear(const GameEndResult& result);
    Task<> ShowGameEndPopup(GameEndResult result, Cancellation::Token token);
    Task<> BookLoss(GameEndResult result, Cancellation::Token token);
    Task<> AskToLeave(Cancellation::Token token);
    void GiveUp();
    void LetGoOfLevel();
    static void EndGameSave();
    void ReleaseLevel();
    void DestroyController();

    Weak<PlayGameView> gameView;
    Weak<Node> tapToSkipButton, tapToSkipText;
    Weak<Image> backgroundImage, bgTopUi;
    Weak<SettingPlaySceneHandler> settingPlayScene;
    Weak<BoosterHolder> boosterHolder;
    Weak<BoosterMaskHandler> boosterMask;

    Ref<LevelPlay> played;
    Cancellation level; // what waits for something in it ends with it
    Ref<CustomPlayGameController> controller;
    Ref<Custom::TouchHandler> touchHandler;
    bool isLevelLoaded = false;
    struct
    {
        bool isGameEnd = false, hasWon = false, skipBonusTime = false;
        bool isPlayingLevel = false; // the player has made a move
        bool isBooked = false; // won, lost or given up: a level counts once
    } now; // from each start
};

}
