#pragma once

#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/views/pieces/CustomEntityView.h"
#include "game/views/play/BoardBounds.h"
#include "game/views/play/ICustomPlayGameView.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/DynamicRainbowAbility.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

class AbilityHandler;
class FlyAwayAnimator;
class RainbowAnimator;

/// This game's board, whatever is played on it: how its pieces swap, merge, burst and fly to their goals. What stands around it is the
/// matter of those who derive.
class GameBoardView : public View::PlayGameView,
                      public IShockWaveView,
                      public IDynamicFlyAwayAbilityHandler,
                      public IDynamicRainbowAbilityHandler,
                      public IEffectRootProvider,
                      public IPieceShow
{
    DESCRIBE(GameBoardView, View::PlayGameView, effectRoot, textRoot, boardBounds)

public:
    GameBoardView();
    ~GameBoardView() override;

    using PlayGameView::Initialize;
    virtual void Initialize(IPlayGameController& controller, IGameListener& gameListener);
    void OnLoadCompleted() override;
    void ClearAll() override;
    Node& EffectRoot() const override { return *effectRoot; }

    // ---- swaps, matches, merges
    Task<> OnSwap(Tile& from, Tile& to, SwapReason reason) override;
    void OnMatch(Tile& tile, const std::vector<Tile*>& matchedTiles) override;
    Task<> OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition) override;
    static bool IsMergeAnimating() { return mergeAnimations > 0; }

    // ---- entities that appear and change
    Task<> OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason) override;
    Task<> OnMakeEntity(Tile& parentTile, Entity& entity, MakeEntityReason reason) override;
    Task<> OnChangeColor(Tile& tile, Entity& changedEntity) override;
    Task<> OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& createdEntity, TileCallback onTileComplete) override;
    Task<> OnShuffle(std::vector<ShuffleHistory> shuffleHistories, ShuffleReason shuffleReason) override;

    // ---- abilities
    Task<> OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                            TileCallback onTileComplete) override;
    float ShockWaveSecondsPerTile() const override;
    Task<> AnimateShockWave(Tile& tile, Tile& originTile, float strengthMultiplier) override;
    Task<> OnFlyAway(Tile& start, Tile& end, ColorIndex color, Ptr<Ability> ability, int order) override;
    Task<> OnDynamicFlyAway(FlyAwayAttackData& attackData, int order) override;
    void OnDynamicFlyAwayChangeTarget(FlyAwayAttackData& attackData) override;
    Task<> OnAppearDynamicRainbow(DynamicRainbowAbility& rainbowAbility) override;
    Task<> OnRainbowBeam(RainbowBeamData beamData) override;
    Task<> OnDisappearDynamicRainbow(DynamicRainbowAbility& rainbowAbility) override;

    // ---- what single kinds do
    Ref<IAbilityView> JamThatFlows(const std::vector<Tile*>& tiles) override;
    Ref<IAbilityView> PiecesThatSlideOut(Ref<Entity> created) override;
    void ClosePuffs() override;
    void CloseHats() override;
    Task<std::vector<Ref<Node>>> ThrowJam(Tile& from, std::vector<Tile*> to, ColorIndex color) override;
    Task<> SplashJam(std::vector<Ref<Node>> balls, ColorIndex color) override;

    // ---- missions and combos
    Task<> OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability,
                           int order) override;
    Task<> WaitForFlights(); // to the missions, for three seconds at most: a lost one must not hold up the game
    void OnCombo(int combo) override;
    Task<> OnShowCombo(int combo) override;

protected:
    void OnUpdate() override; // shows testers what flyers want
    virtual Ptr<AbilityHandler> HandlerOf(const Ability& ability) const; // null for what takes no time
    virtual double BlastMergeSeconds() const { return 0.75; } // two bombs take so long to become one
    virtual void LogAbilityFailure(const Ability& ability, const std::vector<Tile*>& targetTiles, const std::exception& failure) const;

    Task<> MoveCamera(BoardArea boardArea, bool withAnimation) override;
    void SendEndMoveCamera() override;
    Ptr<View::MissionView> CreateMissionView(Mission& mission) override;
    Task<> AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity) override;
    /// A piece has landed; those that still fly are yet to be counted.
    virtual void CountArrival(View::MissionView& counter, Mission& mission, const Entity& removedEntity);
    virtual void SendAfterCompleteMission(Mission& mission) {} // its last piece has landed
    Ptr<View::EntityView> CreateEntityViewForCollect(Entity& entity) override;

    Task<> ShowTextAnimation(std::string_view spriteName); // a word over the board
    template <class Call> void ForEachEntityView(Call&& call) const;
    IGameListener& Listener() const { return *gameListener; }
    bool HasListener() const { return bool(gameListener); }
    BoardBounds& Bounds() const { return *boardBounds; }

private:
    Task<> ScaleUpDown(Node& node) const;
    Task<> ShowSpinMergeAnimation(std::vector<Tile*> mergeTiles);
    Task<> ShowBombBombMergeAnimation(std::vector<Tile*> mergeTiles);
    void EndFlights();

    Weak<Node> effectRoot, textRoot;
    Weak<BoardBounds> boardBounds;

    Weak<IGameListener> gameListener;
    std::map<int, Ref<RainbowAnimator>> rainbowAnimators; // by the index of their tile
    std::map<int, Ref<FlyAwayAnimator>> flyAwayAnimators; // by the flight's number
    int missionFlights = 0;
    bool isDebugTextShown = false;
    static inline int mergeAnimations = 0;
};

template <class Call> void GameBoardView::ForEachEntityView(Call&& call) const
{
    for (const Weak<View::TileView>& tileView : TileViews())
        if (tileView)
            for (const Weak<View::EntityView>& view : View::TileView::EntityViewList(tileView->EntityViews()))
                if (auto* own = dynamic_cast<CustomEntityView*>(view.IfAlive())) call(*own);
}

}
