#pragma once

#include "engine/drawing/Image.h"
#include "game/app/Page.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/play/TouchHandler.h"
#include "game/views/play/GameBoardView.h"
#include "match3/play/PlayGameController.h"
#include "ui_framework/ScreenHandler.h"

namespace Custom
{

/// The life of a level on its page: it is loaded, played, ends, is booked once, and another one follows or the player leaves. What is
/// special to a kind of level its LevelKind says; a page that derives has its own board and view, and its own way to show the end.
class BoardPage : public Page<Ref<PlayPageParam>>,
                  public IGameListener,
                  public IPlaySceneHandler,
                  public Q7NModule::Thimbrel::IAsyncInitializeOnEnter
{
    DESCRIBE(BoardPage, CustomPageHandler, backgroundImage, gameView, settingPlayScene)

public:
    // ---- the page
    void OnWillEnter() override;
    Task<> OnWillEnterAsync() override { return Begin(); }
    void OnSwitchBegins() override { level.Cancel(); }
    void OnWillLeave() override;
    void OnDidLeave() override;
    void OnEscape() override;
    static Task<bool> HasLevel(); // the shown one has loaded it: what its route waits for

    // ---- what the board tells it
    bool IsFromEdit() const override { return Param() && Param()->fromEdit; }
    void OnContinueGame(int addMoveCount) override;
    void OnGameEnd(GameEndResult result) override;

    // ---- what its buttons and popups ask
    void OnClickQuitGame() override { LeaveIfSure(level.GetToken()).Start(); }
    void GoToLevelPageForce() override;
    void ReplayGame() override;
    void PlayLevelOf(Ref<PlayPageParam> param) override;
    bool IsGameEnd() const override { return now.isGameEnd; }
    bool IsLevelLoaded() const { return isLevelLoaded; }
    bool IsPlayersTurn() const; // the board is at rest, and nothing lies over it
    Ptr<Custom::TouchHandler> TouchHandler() const { return touchHandler; }

    // ---- for developers
    void ClearGame();
    void FailGame();

protected:
    // ---- what differs from page to page
    virtual void SetupUI(); // the place where it is played
    virtual Ref<PlayGameController> CreateController() = 0;
    virtual void OnLevelLoaded() {} // what it lacks to be played, throws
    virtual void StartLevel() = 0;
    virtual bool IsOpeningOver() const { return isLevelLoaded; }
    virtual Ptr<IUseBoosterListener> BoosterListener() { return nullptr; }
    /// Before its popups. True when there are none to come, as when the player has bought more moves.
    virtual Task<bool> ShowEnd(GameEndResult result, Cancellation::Token token) = 0;
    virtual int BonusCoin() const { return 0; } // that came with it
    virtual int Fails() const; // which make the level easier
    virtual void OnPlayedOut(const GameEndResult& result) {} // the board has come to its end, and nothing is booked yet
    virtual void OnBooked(const GameEndResult& result) {} // what the end counts for beside its kind's own
    virtual Task<bool> AskToLeave();
    virtual void LetGoOfLevel(); // it is over, however it came to that

    Ptr<PlayPageParam> Param() const { return played ? played->param : nullptr; }
    const LevelKind& Kind() const { return played->kind; }
    int LevelIndex() const { return Param() ? Param()->oneBasedLevelIndex : 0; }
    Ptr<PlayGameController> Board() const { return controller; }
    GameBoardView& BoardView() const { return *gameView; }
    SettingPlaySceneHandler& Menu() const { return *settingPlayScene; }
    Cancellation::Token WhileInLevel() const { return level.GetToken(); }

    /// Won, lost or given up: what a level comes to is written in one frame, all together, and once.
    void Book(GameEndResult result);

    void OnUpdate() override;
    void OnDestroyed() override { level.Cancel(); } // its scene may go without a word to it

private:
    void TakeLevel(Ref<PlayPageParam> param);
    void ReleaseBoard();
    Task<> Begin();
    Task<> BeginOrLeave();
    void Pay();
    Task<> LoadGameData();
    Task<> PlayBgmAsync(Cancellation::Token token);
    Task<> EndGame(GameEndResult result, Cancellation::Token token);
    Task<> LeaveIfSure(Cancellation::Token token);

    Weak<Image> backgroundImage;
    Weak<GameBoardView> gameView;
    Weak<SettingPlaySceneHandler> settingPlayScene;

    Ref<LevelPlay> played;
    Cancellation level; // what waits for something in it ends with it
    Ref<PlayGameController> controller;
    Ref<Custom::TouchHandler> touchHandler;
    bool isLevelLoaded = false;
    struct
    {
        bool isGameEnd = false, isBooked = false;
    } now; // from each start
};

}
