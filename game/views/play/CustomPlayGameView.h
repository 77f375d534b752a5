#pragma once

#include "game/boosters/characters/CharacterBoosterHandler.h"
#include "game/views/play/GameBoardView.h"
#include "game/views/play/HudCounters.h"

namespace Custom
{

/// The board of the level that is played, and the parts of the screen that belong to it: moves, missions, coins, the frame. One view
/// serves all levels of its page, one after the other:
///     view.Initialize(controller, page);               // then the controller loads the level
///     view.InitializeAfterLoad();
///     co_await view.ShowBeforeStart();
class CustomPlayGameView : public GameBoardView, public ICustomPlayGameView, public IBoardShaker
{
    DESCRIBE(CustomPlayGameView, GameBoardView, moveLeftText, levelText, lastMoveText, topUIRoot, bottomUIRoot, characterBoosterHandler,
             bonusCoinHolder, cheerStartPos, cheerEndPos)

public:
    CustomPlayGameView();
    ~CustomPlayGameView() override;

    // Where the board rests, and where it slides in from.
    static constexpr Vector3 GameViewOffset{0, -25, 0}, EntryOffset{960, 0, 0};

    // ---- a level comes and goes
    using GameBoardView::Initialize;
    void Initialize(IPlayGameController& controller, IGameListener& gameListener) override;
    void InitializeAfterLoad() override;
    void OnLoadCompleted() override;
    void OnRecoverPlay(IPlayGameController& controller) override;
    void OnInitialPushedState(IPlayGameController& controller, const PlayPageParam& playPageParam) override;
    bool IsInitialized() const override { return isInitialized; }
    bool IsLoadCompleted() const override { return isLoadCompleted; }

    void BeforeGameUpdate() override;
    void OnCreateEntity(Tile& tile, Entity& entity) override;
    using PlayGameView::GetTileView;
    Ptr<View::TileView> GetTileView(int x, int y) const; // null off the board

    // ---- the opening
    Task<> ShowBeforeStart() override;
    bool IsAnimBeforeStart() const override { return isAnimBeforeStart; }

    // ---- shakes. Each begins where all stands in its place, so that they don't add up
    void ShakeBoard(float power) override;
    void ShakeBoardAndUI() override;

    // ---- moves. Those that another animation still brings are not counted yet
    int CachedMoveForAnimate = 0;
    Vector3 MoveLeftPosition() const;
    Task<> AddMoveAsync(PlayGameController& controller, int additionalMove) override;

    Task<> OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition) override;
    void ShowCharacterSpecialAnimationIfCan() override; // once after a merge

    Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) override;

    void DrawGoals() override;
    Task<> WaitForMissionsToFinishMoving() override { return WaitForFlights(); }
    Task<> TellNoMoreMatches() override { return ShowTextAnimation("txt_NoMoreMatches"); }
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
    Ptr<AbilityHandler> HandlerOf(const Ability& ability) const override;

private:
    void ShowMissionRow(); // in place of the bonus time's coins
    Task<> RememberPlaces();

    void UpdateMoveLeftText(int leftMove);
    void OnPlayerMove();
    void ShowWarning();

    Task<> AppearBoard();
    void ShowShake(Tween& shake);
    void ResetUIPosition();

    Task<> LightParticleToTile(View::TileView& tileView);

    void UpdateMissionsScale();
    void SendAfterCompleteMission(Mission& mission) override;
    Task<> ShowCottonCandyTornado();

    Weak<MoveLeftHolder> moveLeftText;
    Weak<Text> levelText; // the level's number
    Weak<Node> lastMoveText, topUIRoot, bottomUIRoot;
    Weak<CharacterBoosterHandler> characterBoosterHandler;
    Weak<BonusTimeCoinHolder> bonusCoinHolder;
    Weak<Node> cheerStartPos, cheerEndPos; // of the airplane that brings more moves

    Vector3 topUIOrgPos, bottomUIOrgPos;
    AnimationSlot motion; // of the whole board: it slides in, or shakes
    AnimationSlot warning;
    int showingMove = 0, bonusTimeAnimateCount = 0;
    bool isInitialized = false, isLoadCompleted = false, isAnimBeforeStart = false;
    bool needCharacterBoosterMergeAnimation = false;
};

}
