#pragma once

#include "match3/matching/MatchInteraction.h"
#include "match3/play/GameState.h"
#include "match3/play/IInteraction.h"

namespace Gildrake
{

/// Lets the board come to rest: executes the interactions with which it is entered, then frame by frame lets pieces fall and
/// executes the matches that come about, and pops with a PlayGameStateResult once nothing moves any more.
///
/// PlayParam says with what it begins.
class PlayGameState : public GameState
{
public:
    bool CanHandleInput() const { return canHandleInput; }
    void EnableHandleInput() { canHandleInput = true; }
    void DisableHandleInput() { canHandleInput = false; }

    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override;
    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override {}
    void OnLeaveState(IPlayGameController& controller) override {}
    void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) override;
    void InitializeAfterLoad(IPlayGameController& controller) override;
    void Update(IPlayGameController& controller) override;

    /// For the player's moves and boosters; matches that come about by themselves go on from there.
    virtual void ExecuteInteractionInfos(IPlayGameController& controller, const Interactions& interactions);

protected:
    PlayGameState(GameStateIndex index, bool canHandleInput) : GameState(index), canHandleInput(canHandleInput) {}

    virtual void Initialize();
    virtual Task<> Interact(IPlayGameController& controller, std::vector<Tile*> tiles);
    virtual void ExecuteInteractionInfo(IPlayGameController& controller, IInteraction& interaction);
    virtual void ValidateEntities(IPlayGameController& controller);
    virtual bool IsBoardStable(IPlayGameController& controller);
    /// Nothing falls, flies or is locked; there may still be tiles to search.
    bool IsAtRest(IPlayGameController& controller) const;
    virtual void DropAndMatch(IPlayGameController& controller);

    /// Searches the tiles that changed, and executes what it finds.
    virtual void FindMatch(IPlayGameController& controller);

    /// Whether the search looks at the tile now: it changed, and nothing there is still on its way.
    virtual bool IsChecked(IPlayGameController& controller, Tile& tile);
    virtual bool CanCascadeNow(IPlayGameController& controller, MatchInteraction& matchInteraction);

    // ---- the drop pass: from the lowest tile of every chain against gravity, each tile takes one piece from those above it

    virtual void FindDroppableTiles(IPlayGameController& controller);
    /// The last pass moved nothing, and nothing has changed since. Only told where nobody looks on.
    bool IsKnownToRest(const IPlayGameController& controller) const;
    virtual bool HasDroppable() const { return straightDropList.size() > dropped; }
    virtual void CheckDrop(IPlayGameController& controller);
    void CheckStraightDrop(IPlayGameController& controller);
    void DropFromAbove(IPlayGameController& controller, Tile& tile);
    virtual void FindDroppableTile(IPlayGameController& controller, Tile& dropToTile);

    /// Moves a piece here from one of the tiles that were found for it, and gives that tile; null when there is none.
    virtual Tile* DropFrom(Tile& dropToTile, IPlayGameController& controller) { return DropFrom(dropToTile, controller, true); }
    Tile* DropFrom(Tile& dropToTile, IPlayGameController& controller, bool canSpawnByGlobalSetting);
    virtual Task<> OnMoveAsync(Tile& tile, IPlayGameController& controller, Tile& dropFromTile);
    virtual void OnNotFoundStraightDrop(Tile& dropToTile) { IncreaseDropCount(dropToTile); }
    void IncreaseDropCount(Tile& dropToTile);
    void DecreaseDropCount(Tile& dropToTile);

    void AddDroppable(Tile& tile) { straightDropList.push_back(&tile); }

    /// The tiles, by number, that every pass checks first: from below, one after the other.
    std::span<const int> FirstChecks() const;
    bool AsksTwice() const { return asksTwice; } // some of them are checked more than once, since they feed several
    int DropCheck() const { return dropCheck; } // the number of the current check in this pass
    const std::vector<int>& FedChecks() const { return fed; } // those in which a piece came straight down

    bool StateChanged() const { return stateChanged; }
    void SetStateChanged()
    {
        stateChanged = true;
        quietTime = 0;
    }
    int Combo() const { return combo; }
    int DropFrame() const { return dropFrame; } // the drop passes since an interaction was executed

private:
    // No board needs so many but by a fault: a level whose pieces always match, a lock that nobody takes off.
    static constexpr int MaximumDropChecks = 10001, MaximumCascades = 1000;
    static constexpr float MaximumQuietTime = 60; // seconds of the level's clock, on which its animations wait too
    static constexpr int LastPortalDropFrame = 300; // pieces that go round through portals for so long come to rest

    PlayGameStateResult Result() const { return {stateChanged, combo}; }
    bool IsStuck(IPlayGameController& controller);
    Ref<MatchInteraction> FindMatchAt(IPlayGameController& controller, Tile& tile); // null when there is none

    bool canHandleInput, stateChanged = false;
    bool falling = false; // the last drop pass moved something
    int64_t restingSince = -1; // the board's count of changes when a pass last moved nothing
    int dropFrame = 0, combo = 0;
    int64_t comboFrame = 0; // in which the combo last grew
    int cascades = 0; // matches since the player's last move
    float quietTime = 0; // since anything fell or matched
    int executed = 0; // counts interactions: match data from before one is out of date
    Ref<MatchInteraction> checkedMatch; // what IsChecked saw last
    std::vector<Tile*> straightDropList; // a queue, empty between passes
    size_t dropped = 0; // how much of it is done
    std::shared_ptr<const std::vector<int>> straightOrder; // the tiles of FirstChecks; copies share it
    bool asksTwice = false;

    // Of the current drop pass:
    int dropCheck = 0;
    std::vector<int> fed;
};

/// The play state of match-3 levels: where nothing can fall straight, pieces slide down from the side.
class Match3PlayGameState : public PlayGameState
{
public:
    explicit Match3PlayGameState(bool canHandleInput) : Match3PlayGameState(GameStateIndex::PLAY, canHandleInput) {}

    Ref<GameState> Clone() const override { return New<Match3PlayGameState>(*this); }

protected:
    Match3PlayGameState(GameStateIndex index, bool canHandleInput) : PlayGameState(index, canHandleInput) {}

    void FindDroppableTiles(IPlayGameController& controller) override;
    bool HasDroppable() const override { return PlayGameState::HasDroppable() || HasWaiting(); }
    void CheckDrop(IPlayGameController& controller) override;
    void OnNotFoundStraightDrop(Tile& dropToTile) override;

    virtual void CheckSideDrop(IPlayGameController& controller);
    virtual void FindDroppableTileFromSide(IPlayGameController& controller, Tile& dropToTile);
    /// The tiles diagonally above from which a piece could slide here now.
    static void AddDropFromSideTiles(IPlayGameController& controller, Tile& dropToTile);

private:
    /// A tile that nothing falls into. Those that were fed from the side last come last.
    struct Waiting
    {
        int sideDropFrame = std::numeric_limits<int>::min(), check = 0;
        Tile* tile = nullptr;
        bool operator<(const Waiting& other) const { return std::tie(sideDropFrame, check) < std::tie(other.sideDropFrame, other.check); }
    };

    bool HasWaiting() const { return size_t(served) < waiting.size(); }
    void Wait(const Waiting& place);

    /// Full tiles wait like the others, for a piece can leave them before it is their turn. But until one slides away none does, and they
    /// are left out. This lets in all whose turn comes after the last.
    void LetAllWait(IPlayGameController& controller, const Waiting& last);

    std::vector<Waiting> waiting;
    int served = 0; // how many had their turn
    bool allWait = false;
};

/// Lets the board fall and come to rest without looking for matches. The tiles that changed stay marked for the next search.
class DropGameState : public PlayGameState
{
public:
    DropGameState() : PlayGameState(GameStateIndex::DROP, false) {}

    Ref<GameState> Clone() const override { return New<DropGameState>(*this); }
    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override;
    void Update(IPlayGameController& controller) override;

private:
    bool hasDropped = false; // a drop pass has run since it was entered
};

}
