// Candy floss, and the baby marshmallow that is caught in it.

#include "game/data/Extensions.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/blockers/CustomCapturePiece.h"
#include "game/rules/overlays/CustomCaptureLock.h"
#include "game/views/blockers/StackedView.h"
#include "game/views/pieces/BoardCallbacks.h"
#include "game/views/pieces/GameParametersManager.h"

namespace Custom
{

/// Is not there when a level begins, and grows when the tornado passes. Those on the lower left lie over their neighbours.
class CaptureView : public StackedView, public ITornadoTarget
{
    DESCRIBE(CaptureView, StackedView)

public:
    Task<> OnPassTornado(int delayMillisecond) override
    {
        // The flag is set before the wait, so a second call during the delay returns at once and
        // the growth starts only once. Views that were visible from the beginning return here too.
        if (std::exchange(isAppeared, true)) co_return;
        // The delay comes in milliseconds and the wait takes seconds: 750 becomes 0.75.
        if (delayMillisecond >= 1) co_await Frame.Delay(delayMillisecond / 1000.0, WhileInUse());
        ScaleTo(GetNode(), originScale, 0.75f).SetEase(EaseKind::OutBack);
    }

    /// The tornado has missed what lay outside the camera's window.
    void OnInitialPushedState(IPlayGameController&, const PlayPageParam&) override { OnPassTornado(0).Start(); }

protected:
    /// What is added to its orders.
    int TakePlace(Ptr<Tile> tile)
    {
        // Only a view on a tile, in the game, with a start animation to come, begins hidden. All
        // others count as appeared and get their full scale at once, since no tornado is needed to
        // show them.
        isAppeared = !(tile && DrawMode() == Gildrake::DrawMode::GAME && CurrentGameData::CanShowStartAnim());
        GetNode().SetScale(isAppeared ? originScale : Vector3());
        // Icons keep their order and report 0. On the board the order is also returned, for parts
        // that lie outside the sorting group and must be moved by the same amount.
        if (!tile || IsMission() || IsPlacement()) return 0;
        const int order = Extensions::GetCaptureEntityAdditionalOrder(*tile);
        sortingGroup->SetSortingOrder(orderOnBoard + order);
        return order;
    }

    // The full size to grow to and return to. Its x may be negative for a mirrored captive, so
    // animations multiply or target this scale instead of a plain 1.
    Vector3 originScale{1, 1, 1};

private:
    bool isAppeared = true;
};

// The captive itself. It is drawn under the lock's view, which tells it of hits through
// OnHitCaptureLock, and it reads the lock on its tile to decide when and how high to pop out.
class CustomCapturePieceView : public CaptureView
{
    DESCRIBE(CustomCapturePieceView, CaptureView, animator, missionAnimator)

public:
    void OnHitCaptureLock() { animator->SetTrigger("hit"); }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        SimpleSound::Play(Random::Range(0, 2) == 0 ? "mission_baby" : "mission_baby2");
        return Task<>::Done();
    }

    Task<> OnAchieveMission(PlayGameView&, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>) override
    {
        // Relies on the integer Range leaving out its upper bound: 0 to 2 index the three names.
        missionAnimator->SetTrigger(std::array{"shake", "smile", "wink"}[size_t(Random::Range(0, 3))]);
        const float seconds = GameParameters().missionMoveRandomDuration.Draw();
        Node& node = GetNode();
        // For half a second it grows to 2.5 times its size and tilts by up to 10 degrees. Then it
        // moves to the goal while it shrinks and straightens; these three share the drawn
        // duration, so they end together.
        return Sequence::Make()
            .Append(ScaleTo(node, originScale * 2.5f, 0.5f).SetEase(EaseKind::OutQuad))
            .Join(RotateTo(node, Random::Range(-10.f, 10.f), 0.5f))
            .Append(MoveTo(node, Vector2(goalPosition), seconds).SetEase(EaseKind::InOutQuad))
            .Join(ScaleTo(node, originScale, seconds).SetEase(EaseKind::OutQuad))
            .Join(RotateTo(node, 0, seconds))
            .SetTarget(node)
            .Ended();
    }

private:
    static constexpr float AnimateCooldown = 10, GlobalAnimateCooldownMin = 0.3f, GlobalAnimateCooldownMax = 3;

    void SetSprite()
    {
        const int type = GetEntity()->DisplayType();
        // One type faces the other way by a negative x scale. Any other type leaves the scale as
        // it is.
        if (type == CustomCapturePiece::DisplayType1 || type == CustomCapturePiece::DisplayType2)
            originScale.x = type == CustomCapturePiece::DisplayType1 ? 1 : -1;
    }

    void DrawIcon() override
    {
        SetSprite();
        TakePlace(nullptr);
        missionAnimator->Restart();
    }

    void Draw(Ptr<Tile> tile, Layer) override
    {
        // Has to come before TakePlace, which applies originScale to the node.
        SetSprite();
        TakePlace(tile);
        animator->Restart();
        if (IsPlacement() || !Assertion::Check(bool(tile), "(Initialize) tile is null!")) return;
        if (DrawMode() == Gildrake::DrawMode::GAME) DoRandomAnimate(*tile).Start();
    }

    /// Now and then it tries to get out, the higher the less floss there is. They take turns.
    Task<> DoRandomAnimate(Tile& tile)
    {
        const Cancellation::Token inUse = WhileInUse();
        if (!Assertion::Check(GetEntity()->As<CustomCapturePiece>(), "(DoRandomAnimate) Entity is not CustomCapturePiece piece")) co_return;
        co_await Frame.Delay(3, inUse);
        for (;;)
        {
            // Looks again every 0.5 to 1 second instead of waiting out the cooldowns, so it soon
            // notices when the floss is gone.
            co_await Frame.Delay(Random::Range(500, 1000) / 1000.0, inUse);
            const auto* lock = tile.GetEntity<CustomCaptureLock>();
            // Without floss there is nothing left to get out of, so the loop ends for good.
            if (!lock || lock->Durability() < 1) co_return;
            // A turn is skipped during either cooldown, under floss thicker than 4, and while the
            // lock is not ready for a match. After a pop at time 20, this one waits until 30 and
            // the others until somewhere between 20.3 and 23.
            if (Frame.Time < std::max(ownTurn, anybodysTurn) || lock->Durability() > 4 || lock->GetMatchState() != MatchState::READY)
                continue;
            // A durability of 4 plays "4pop" and 3 plays "3pop"; both 2 and 1 play "2pop", the
            // lowest there is.
            animator->SetTrigger(fmt::format("{}pop", std::max(2, lock->Durability())));
            ownTurn = Frame.Time + AnimateCooldown;
            anybodysTurn = Frame.Time + Random::Range(GlobalAnimateCooldownMin, GlobalAnimateCooldownMax);
        }
    }

    Animator animator{"hit", "2pop", "3pop", "4pop"}, missionAnimator{"shake", "smile", "wink"};
    double ownTurn = 0;
    // Shared by all captives, which is what makes them take turns; ownTurn belongs to one alone.
    static inline double anybodysTurn = 0;
};

class CustomCaptureLockView : public TypedEntityView<CustomCaptureLock, CaptureView>
{
    DESCRIBE(CustomCaptureLockView, CaptureView, backSprite, animator)

public:
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity&, HitType) override
    {
        SimpleSound::Play("CottonCandy_match");
        const int left = Durability();
        ShowEffect(left > 2 ? "CrashSlime05" : "CrashSlime04");
        // The trigger is named after the stage before the hit: 3 left plays "04hit", and 5 or more
        // left plays "06hit". With nothing left there is no next stage to go to.
        if (left >= 1) animator->SetTrigger(fmt::format("{:02}hit", std::min(left, MostStages) + 1));
        // The piece on the tile may be something else or missing, and then the cast gives null and
        // nobody is told.
        if (auto* captive = dynamic_cast<CustomCapturePieceView*>(view.GetTileView(tile)->GetEntityView(Layer::PIECE).Get()))
            captive->OnHitCaptureLock();
        return Task<>::Done();
    }

private:
    static constexpr int MostStages = 5, BaseBackSortingOrder = 2;

    // The floss has no separate icon. Draw also serves as a goal's picture and sets its own
    // smaller scale for that.
    bool ShowsIcon() const override { return false; }

    void Draw(Ptr<Tile> tile, Layer) override
    {
        backSprite->SetSprite(fmt::format("cottoncandy_big_0{0}", Random::Range(0, 4)));
        animator->SetTrigger(fmt::format("{:02}idle", std::clamp(Durability(), 1, MostStages)));
        const bool isLarge = TypedEntity()->Width() >= 2;
        const Color tint = isLarge || Durability() >= 4 ? Color(0.5f, 0.5f, 1, 1) : Color(1, 1, 1, 1);
        for (const Weak<Image>& renderer : SpriteRenderers()) renderer->SetColor(tint);
        if (isLarge) sortingGroup->GetNode().Get<Image>()->SetAlpha(0.7f); // its front would hide all four captives

        const bool isIcon = IsMission() || IsPlacement(), isOnTile = tile && !isIcon;
        const int order = TakePlace(tile);
        // The group's order does not reach this sprite, so the tile's additional order is added by
        // hand: an addition of 3 gives 5. Icons stay at 0.
        backSprite->SetSortingOrder(isOnTile ? BaseBackSortingOrder + order : 0);
        entityRoot->SetScale(isIcon ? 0.7f : isOnTile && isLarge ? 2 : 1);
        entityRoot->SetLocalPosition(!isOnTile ? Vector2() : isLarge ? Vector2(32, 32) : Vector2(1, 1));
    }

    Weak<Image> backSprite; // behind the captive, and so outside the group
    Animator animator{"01idle", Stages("{:02}idle", 2, MostStages), Stages("{:02}hit", 2, MostStages + 1)};
};

REGISTER(CaptureView)
REGISTER(CustomCapturePieceView)
REGISTER(CustomCaptureLockView)

}
