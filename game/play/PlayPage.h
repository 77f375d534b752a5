/*
 * Fits a level with moves and boosters into the course that BoardPage runs, overriding its steps
 * from building the controller to booking the result and letting the level go. Short answers come
 * straight from the controller, which Controller() obtains by viewing the board as a
 * CustomPlayGameController. The page is also the listener for boosters: it hands itself out
 * through BoosterListener(), and a booster aimed on the board comes back to UseBooster() before it
 * takes effect.
 */
#pragma once

#include "game/play/BoardPage.h"
#include "game/play/CustomPlayGameController.h"

class BoosterHolder;
class BoosterMaskHandler;

namespace Custom
{

/// Runs the levels that have moves, boosters and a companion: all but the mini games.
class PlayPage : public BoardPage, public IUseBoosterListener
{
    DESCRIBE(PlayPage, BoardPage, tapToSkipButton, tapToSkipText, boosterHolder, boosterMask, SkipBonusTime, OnClickQuitGame, ReplayGame)

public:
    Event<PlayGameController&> OnStartGame; // when a solver plays
    Event<const GameEndResult&> OnEndGame; // likewise
    Event<Tile&, Ability&> OnUseBooster; // on the first of the tiles that it takes

    void OnWillEnter() override;
    void OnDidLeave() override;
    void Hide() override;
    std::vector<Sample> Samples() const override;

    Ref<Sprite> GetMaskSprite() override;
    void OnMove() override;
    Task<> UseBooster(PlayGameView& view, Ability& ability, std::vector<Tile*> tiles) override;
    void SkipBonusTime();
    // Compares addresses, so only the very controller on this page qualifies;
    // GameSaveManager::CanSave relies on this to refuse a capture of another board.
    bool IsRestorable(const IPlayGameController& board) const override { return Controller().Get() == &board; }

    Ptr<CustomPlayGameController> Controller() const { return Board().As<CustomPlayGameController>(); }
    PlayGameView& GameView() const { return BoardView(); }

protected:
    void SetupUI() override;
    Ref<PlayGameController> CreateController() override;
    void OnLevelLoaded() override;
    void StartLevel() override;
    // Dereferences Controller() unchecked, as BonusCoin() does, so the board must already hold a
    // controller of this kind.
    bool IsOpeningOver() const override { return Controller()->IsStarted(); }
    Ptr<IUseBoosterListener> BoosterListener() override { return this; }
    Task<bool> ShowEnd(GameEndResult result, Cancellation::Token token) override;
    int BonusCoin() const override { return Controller()->BonusCoin(); }
    void OnPlayedOut(const GameEndResult& result) override;
    void OnBooked(const GameEndResult& result) override;
    void LetGoOfLevel() override;

    void OnUpdate() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override;

private:
    // The cast is to a reference, so a view without ICustomPlayGameView throws std::bad_cast
    // instead of yielding null.
    ICustomPlayGameView& CustomView() const { return dynamic_cast<ICustomPlayGameView&>(BoardView()); }

    Task<> StartBoostersAsync(Cancellation::Token token);
    Task<> ApplyStartBoosters(Cancellation::Token token);
    void OnChangedSelectBooster();
    Task<> ShowFirstMove(Cancellation::Token token);
    Task<> WaitBonusTime(Cancellation::Token token);

    Weak<Node> tapToSkipButton, tapToSkipText;
    Weak<BoosterHolder> boosterHolder;
    Weak<BoosterMaskHandler> boosterMask;

    bool isPlayingLevel = false; // the player has made a move
    bool owesBonusCoins = false; // he has won, and the bonus time is not over
    bool skipBonusTime = false;
};

}
