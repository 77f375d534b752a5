/*
 * Shows a box whose pieces are tracked as bits, one for each of four colours, and flies each taken
 * piece to a goal. The box's view compares what the entity still holds with two memories:
 * aliveColorIndex, for the clip of a hit, and unsent, for the goals. OnAchieveMission() runs on a
 * view in flight, which asks the box's view for the next piece and its starting place. Draw() sets
 * both memories anew from the entity.
 */
#include "engine/core/Patience.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomCollectColorPiece.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A box of macarons. The one that is taken hops up, and then a view in flight carries it to the goal.
class CustomCollectColorPieceView : public BlockerViewOf<CustomCollectColorPiece>, public IRecover
{
    DESCRIBE(CustomCollectColorPieceView, BlockerView, animator, macarons, missionObjects, missionForPlacement, ShowDestroy)

public:
    void OnRecoverPlay(IPlayGameController&) override { Draw(nullptr, Layer::END); }
    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        if (DrawMode() == Gildrake::DrawMode::EDITOR) Draw(nullptr, Layer::END);
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // Has to be read before aliveColorIndex is renewed, or nothing would seem gone.
        const Colors gone = Gone();
        aliveColorIndex = InBox();
        destroyed = aliveColorIndex == 0;
        if (gone != 0)
        {
            // bit_width() finds the highest bit. If the box had red, yellow and blue (1011) and
            // now has red and yellow (0011), 1000 is gone, 4 - 1 = 3, and "blue" is triggered.
            // When several go at once, the highest alone gets its clip.
            animator->SetTrigger(ColorNames[size_t(std::bit_width(gone) - 1)]);
            SimpleSound::Play("marcarong_match");
            animator->SetTrigger("hit");
        }
        if (!destroyed) co_return;

        co_await AtMost(1, [this] { return isBoxDestroyed; }, WhileInUse());
        // If the clip did call it in time, this second call returns at its first line.
        ShowDestroy(); // when its clip did not get so far
    }

    Task<> OnDestroyEntity(IGameView&, bool) override { co_await Frame.Delay(0.5, WhileInUse()); }

    /// Goals hear of each macaron that a strike takes, one by one, when the strike has taken them all.
    Task<> OnAchieveMission(PlayGameView& view, Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity) override
    {
        auto* const box = dynamic_cast<CustomCollectColorPieceView*>(view.GetTileView(*tile)->GetEntityView(*removedEntity).Get());
        const int index = box ? box->SendNextToGoal() : -1;
        if (index < 0)
            co_return Q7NLogger::LogError("(OnAchieveMission) entityView {0}, piece {1} idx {2}", bool(box), *removedEntity, index);

        const Ref<Node> macaron(missionObjects.at(size_t(index)).IfAlive());
        const Vector3 start = box->macarons.at(size_t(index))->Position();
        co_await Frame.Delay(0.5, WhileInUse());
        macaron->SetActive(true);
        macaron->SetPosition(start);
        const float seconds = GameParameters().missionMoveRandomDuration.Draw();
        // The view flies to the goal while the macaron's offset from it shrinks to zero, with the
        // same time and ease. So the macaron leaves from its place in the box and lands on the
        // goal.
        co_await Sequence::Make()
            .Append(MoveTo(GetNode(), goalPosition, seconds).SetEase(GameParameters().missionMoveEase))
            .Join(MoveLocalTo(*macaron, {}, seconds).SetEase(GameParameters().missionMoveEase))
            .SetTarget(GetNode())
            .Ended();
    }

private:
    using Colors = unsigned; // a bit for each
    // The place in this list is the number of the bit, and also the index into macarons and
    // missionObjects: red is 1, yellow 2, green 4 and blue 8.
    static constexpr std::array ColorNames{"red", "yellow", "green", "blue"};

    Colors InBox() const
    {
        Colors colors = 0;
        // No list counts as an empty box. The cast makes a negative number huge, so that one test
        // drops everything outside 0 to 3, and doubles fall into one bit.
        if (const auto& left = TypedEntity()->parameter.colorIndices)
            for (const int color : *left)
                if (size_t(color) < ColorNames.size()) colors |= 1u << color;
        return colors;
    }
    Colors Gone() const { return aliveColorIndex & ~InBox(); }
    int SendNextToGoal()
    {
        // The lowest colour goes first and is struck out, so that none is sent twice. With 0111
        // unsent and 0001 in the box, 0110 is waiting: the calls give 1, then 2, then -1.
        const Colors waiting = unsent & ~InBox();
        if (waiting == 0) return -1;
        const int index = std::countr_zero(waiting);
        unsent &= ~(1u << index);
        return index;
    }

    void DrawIcon() override
    {
        for (const Weak<Node>& macaron : missionObjects) macaron->SetActive(false);
        missionForPlacement->SetActive(IsPlacement());
    }

    void Draw(Ptr<Tile>, Layer) override
    {
        aliveColorIndex = unsent = InBox();
        destroyed = isBoxDestroyed = false;
        SetRectSize(entityRoot, 0.5f);
        animator->Restart();
        for (size_t color = 0; color < ColorNames.size(); ++color)
            if (!(aliveColorIndex >> color & 1)) animator->SetTrigger(fmt::format("{}Off", ColorNames[color]));
    }

    /// Every hit's clip comes by here.
    void ShowDestroy()
    {
        // A hit that leaves something in the box ends here. The flag goes up in the same step, so
        // that sound and effect come once, though the clip and OnHit() both call this.
        if (!destroyed || std::exchange(isBoxDestroyed, true)) return;
        animator->SetTrigger("hitLast");
        SimpleSound::Play("destroy_macarongBox");
        ShowEffect("CrashCollectColor");
    }

    Animator animator{"hit", "hitLast", "red", "yellow", "green", "blue", "redOff", "yellowOff", "greenOff", "blueOff"};
    std::vector<Weak<Node>> macarons, missionObjects;
    Weak<Node> missionForPlacement;
    Colors aliveColorIndex = 0; // as it last saw them
    Colors unsent = 0; // that have not gone to a goal
    bool destroyed = false, isBoxDestroyed = false;
};

REGISTER(CustomCollectColorPieceView)

}
