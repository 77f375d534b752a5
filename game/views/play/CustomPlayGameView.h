#pragma once

#include "game/boosters/characters/CharacterBoosterHandler.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/views/pieces/CustomEntityView.h"
#include "game/views/play/BoardBounds.h"
#include "game/views/play/HudCounters.h"
#include "game/views/play/ICustomPlayGameView.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/DynamicRainbowAbility.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

class FlyAwayAnimator;
class RainbowAnimator;

/// The board of the level that is played, and the parts of the screen that belong to it: moves, missions, coins, the frame. One view
/// serves all levels of its page, one after the other:
///     view.Initialize(controller, page);               // then the controller loads the level
///     view.InitializeAfterLoad();
///     co_await view.ShowBeforeStart();
class CustomPlayGameView : public View::PlayGameView,
                           public ICustomPlayGameView,
                           public IBoardShaker,
                           public IShockWaveView,
                           public IDynamicFlyAwayAbilityHandler,
                           public IDynamicRainbowAbilityHandler,
                           public IEffectRootProvider,
                           public IPieceShow
{
    DESCRIBE(CustomPlayGameView, View::PlayGameView, moveLeftText, levelText, effectRoot, boardBounds, lastMoveText, topUIRoot,
             bottomUIRoot, characterBoosterHandler, bonusCoinHolder, cheerStartPos, cheerEndPos)

public:
    CustomPlayGameView();
    ~CustomPlayGameView() override;

    // Where the board rests, and where it slides in from.
    static constexpr Vector3 GameViewOffset{0, -25, 0}, EntryOffset{960, 0, 0};

    // ---- a level comes and goes
    using PlayGameView::Initialize;
    void Initialize(IPlayGameController& controller, IGameListener& gameListener) override;
    void InitializeAfterLoad() override;
    void OnLoadCompleted() override;
    void OnRecoverPlay(IPlayGameController& controller) override;
    void OnInitialPushedState(IPlayGameController& controller, const PlayPageParam& playPageParam) override;
    void ClearAll() override;
    bool IsInitialized() const override { return isInitialized; }
    bool IsLoadCompleted() const override { return isLoadCompleted; }

    void BeforeGameUpdate() override;
    void OnCreateEntity(Tile& tile, Entity& entity) override;
    using PlayGameView::GetTileView;
    Ptr<View::TileView> GetTileView(int x, int y) const; // null off the board
    Node& EffectRoot() const override { return *effectRoot; }

    // ---- the opening, the camera, shakes
    Task<> ShowBeforeStart() override;
    bool IsAnimBeforeStart() const override { return isAnimBeforeStart; }
    void ShakeBoard(float power) override;
    void ShakeBoardAndUI() override;

    // ---- moves. Those that another animation still brings are not counted yet
    int CachedMoveForAnimate = 0;
    Vector3 MoveLeftPosition() const;
    Task<> AddMoveAsync(PlayGameController& controller, int additionalMove) override;

    // ---- swaps, matches, merges
    Task<> OnSwap(Tile& from, Tile& to, SwapReason reason) override;
    void OnMatch(Tile& tile, const std::vector<Tile*>& matchedTiles) override;
    Task<> OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition) override;
    static bool IsMergeAnimating() { return mergeAnimations > 0; }
    void ShowCharacterSpecialAnimationIfCan() override; // once after a merge

    // ---- entities that appear and change
    Task<> OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason) override;
    Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) override;
    Task<> OnMakeEntity(Tile& parentTile, Entity& entity, MakeEntityReason reason) override;
    Task<> OnChangeColor(Tile& tile, Entity& changedEntity) override;
    Task<> OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& createdEntity, TileCallback onTileComplete) override;
    Task<> OnShuffle(std::vector<ShuffleHistory> shuffleHistories, ShuffleReason shuffleReason) override;

    // ---- abilities
    Task<> OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                            TileCallback onTileComplete) override;
    Task<> AnimateShockWave(Tile& tile, Tile& originTile, float strengthMultiplier) override;
    Task<> OnFlyAway(Tile& start, Tile& end, ColorIndex color, Ptr<Ability> ability, int order) override;
    Task<> OnDynamicFlyAway(FlyAwayAttackData& attackData, int order) override;
    void OnDynamicFlyAwayChangeTarget(FlyAwayAttackData& attackData) override;
    Task<> OnAppearDynamicRainbow(DynamicRainbowAbility& rainbowAbility) override;
    Task<> OnRainbowBeam(RainbowBeamData beamData) override;
    Task<> OnDisappearDynamicRainbow(DynamicRainbowAbility& rainbowAbility) override;
    Ref<IAbilityView> JamThatFlows(const std::vector<Tile*>& tiles) override;
    Ref<IAbilityView> PiecesThatSlideOut(Ref<Entity> created) override;
    void ClosePuffs() override;
    void CloseHats() override;
    Task<std::vector<Ref<Node>>> ThrowJam(Tile& from, std::vector<Tile*> to, ColorIndex color) override;
    Task<> SplashJam(std::vector<Ref<Node>> balls, ColorIndex color) override;

    // ---- missions and combos
    Task<> OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability,
                           int order) override;
    Task<> WaitForMissionsToFinishMoving() override;
    void OnCombo(int combo) override;
    Task<> OnShowCombo(int combo) override;
    Task<> ShowIceCreamFlood(); // a wave over the whole screen

    // ---- bonus time and the end
    void OnStartBonusTime(int coinCount) override;
    Task<> OnDestroyBonusPiece(Tile& tile, int coinCount) override;
    void OnEndBonusTime(int coinCount) override;
    int BonusTimeAnimateCount() const override { return bonusTimeAnimateCount; }
    Task<> OnContinueGame(int addMoveCount) override;
    void OnGameEnd(bool isWin, int score, bool isForced) override;

    // ---- for testers
    void OnPointerDownStar(); // wins on the player's turn
    void OnPointerDownFail();
    void DebugLog() const override;

protected:
    void OnUpdate() override;
    Task<> MoveCamera(BoardArea boardArea, bool withAnimation) override;
    void SendEndMoveCamera() override;
    Ptr<View::MissionView> CreateMissionView(Mission& mission) override;
    Task<> AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity) override;
    Ptr<View::EntityView> CreateEntityViewForCollect(Entity& entity) override;

private:
    Task<> RememberPlaces();
    template <class Call> void ForEachEntityView(Call&& call) const;

    void UpdateMoveLeftText(int leftMove);
    void OnPlayerMove();
    void ShowWarning();

    Task<> AppearBoard();
    void ShowShake(Tween& shake);
    void ResetUIPosition();

    Task<> ScaleUpDown(Node& node) const;
    Task<> ShowSpinMergeAnimation(std::vector<Tile*> mergeTiles);
    Task<> ShowBombBombMergeAnimation(std::vector<Tile*> mergeTiles);
    Task<> LightParticleToTile(View::TileView& tileView);

    void UpdateMissionsScale();
    void SendAfterCompleteMission(Mission& mission);
    Task<> ShowTextAnimation(std::string_view spriteName);
    Task<> ShowCottonCandyTornado();

    Weak<MoveLeftHolder> moveLeftText;
    Weak<Text> levelText; // the level's number
    Weak<Node> effectRoot;
    Weak<BoardBounds> boardBounds;
    Weak<Node> lastMoveText, topUIRoot, bottomUIRoot;
    Weak<CharacterBoosterHandler> characterBoosterHandler;
    Weak<BonusTimeCoinHolder> bonusCoinHolder;
    Weak<Node> cheerStartPos, cheerEndPos; // of the airplane that brings more moves

    Weak<IGameListener> gameListener;
    Vector3 topUIOrgPos, bottomUIOrgPos;
    AnimationSlot motion; // of the whole board: it slides in, or shakes
    AnimationSlot warning;
    std::map<int, Ref<RainbowAnimator>> rainbowAnimators; // by the index of their tile
    std::map<int, Ref<FlyAwayAnimator>> flyAwayAnimators; // by the flight's number
    int showingMove = 0, bonusTimeAnimateCount = 0, missionFlights = 0;
    bool isInitialized = false, isLoadCompleted = false, isAnimBeforeStart = false, isDebugTextShown = false;
    bool needCharacterBoosterMergeAnimation = false;
    static inline int mergeAnimations = 0;
};

template <class Call> void CustomPlayGameView::ForEachEntityView(Call&& call) const
{
    for (const Weak<View::TileView>& tileView : TileViews())
        if (tileView)
            for (const Weak<View::EntityView>& view : View::TileView::EntityViewList(tileView->EntityViews()))
                if (auto* own = dynamic_cast<CustomEntityView*>(view.Get())) call(*own);
}

/// Says that something goes on, for its scope.
class Counted
{
public:
    explicit Counted(int& count) : count(count) { ++count; }
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;
    ~Counted() { --count; }

private:
    int& count;
};

}
