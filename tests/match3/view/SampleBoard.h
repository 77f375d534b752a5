/*
 * Supplies what a match3 level needs to be seen and played in a test window. ShownGame gives
 * pieces their way of moving, the views choose pictures from tile and entity, and SamplePlayer
 * passes touches to the level and steps it. SampleTemplates joins these types into node trees. A
 * field listed in DESCRIBE is filled by the template attribute of the same name, which holds a
 * node path, so renaming a field or a node means changing both places.
 */
#pragma once

#include "match3/view/EntityMoveComponents.h"
#include "match3/view/EntityMoveStrategies.h"
#include "match3/view/InputHandler.h"
#include "match3/view/PlayGameView.h"
#include "tests/match3/SpecialGame.h"

namespace Gildrake::View
{

/// A small bounce on landing, the deeper the further the piece fell.
class SampleBounce : public BounceTweenEntityMoveComponent
{
public:
    using BounceTweenEntityMoveComponent::BounceTweenEntityMoveComponent;
    // One for the whole program, shared by all bounces and all games, like SameSpeed in ShownGame.
    static inline BounceTweenEntityMoveComponentManager Manager;

protected:
    void CreateBounceTween(IPlayGameView&, Engine::Vector2) override
    {
        // A fall of one tile gives 0.06, two give 0.12, and from three on it stays at 0.18. After
        // two tiles the piece is 1.12 wide and 0.88 high before it springs back.
        const float depth = std::min(0.06f * float(MoveDistance()), 0.18f);
        Engine::Node& node = strategy->ParentEntityView()->Transform();
        bounce = Engine::Sequence::Make()
                     .Append(ScaleTo(node, {1 + depth, 1 - depth, 1}, 0.06f))
                     .Append(ScaleTo(node, 1, 0.12f))
                     .SetTarget(node);
    }
    void StopBounce() override
    {
        // Nothing runs before the first landing or after a bounce has ended, so the slot is asked
        // first.
        if (bounce.IsRunning()) bounce.Stop(true);
    }

private:
    Engine::AnimationSlot bounce;
};

/// The sample game with pieces that move on the screen.
class ShownGame : public SpecialGame
{
public:
    static inline SameSpeedEntityMoveComponentManager SameSpeed;

    // Tests rely on this 76: the centre of nine tiles at 342, and the limit of 36 for one frame's
    // movement.
    float TileWidth() const override { return 76; }
    float TileHeight() const override { return 76; }
    Ref<IEntityMoveStrategy> CreateEntityMoveStrategy() const override
    {
        // Both components refer to this one strategy, and the composite receives it together with
        // them. A new set is made on each call, so no two pieces share their movement.
        const Ref<IEntityMoveStrategy> strategy = New<WaitEntityMoveStrategy>();
        return New<CompositeEntityMoveStrategy>(
            strategy, CompositeEntityMoveStrategy::Components{New<SampleBounce>(*strategy, SampleBounce::Manager),
                                                              New<SameSpeedEntityMoveComponent>(*strategy, SameSpeed)});
    }
};

/// Any piece: its picture says its kind and colour.
class SamplePieceView : public EntityView
{
    DESCRIBE(SamplePieceView, EntityView, image)

public:
    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> strategy) override
    {
        EntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(strategy));
        image->SetSprite(SpriteOf(entity));
        // The node is recycled and may still have the transparency of an earlier use.
        image->SetAlpha(1);
    }
    void OnUpdateEntity(Tile&, Entity& entity, Layer) override { image->SetSprite(SpriteOf(entity)); }
    Task<> OnDestroyEntity(IGameView&, bool ignoreEffect) override
    {
        // Without the effect the task ends at once; otherwise it lasts the 0.2 seconds of
        // shrinking.
        if (ignoreEffect) co_return;
        co_await ScaleTo(Transform(), 0, 0.2f).SetEase(Engine::EaseKind::InBack).Ended();
    }

private:
    static std::string_view SpriteOf(const Entity& entity)
    {
        static constexpr std::string_view Colors[] = {"block_r", "block_o", "block_y", "block_g", "block_b", "block_p"};
        const size_t color = size_t(entity.GetColor().Value());
        // The kinds listed here have a picture of their own whatever their colour. Others go by
        // colour: 0 is block_r and 5 is block_p. Values from 6 on, and negative ones, which become
        // huge as size_t, get block_rainbow instead of reading past the array. A cross piece has
        // no case and looks like a plain piece of its colour.
        switch (entity.Index())
        {
        case EntityIndex::LINE_PIECE: return "block_line_horizontal";
        case EntityIndex::BOMB_PIECE: return "block_bomb";
        case EntityIndex::FLY_AWAY_PIECE: return "block_missile";
        case EntityIndex::RAINBOW_PIECE: return "block_rainbow";
        default: return color < std::size(Colors) ? Colors[color] : "block_rainbow";
        }
    }
    Weak<Engine::Image> image;
};

class SampleTileView : public TileView
{
    DESCRIBE(SampleTileView, TileView, ground)

public:
    void OnUpdateTile(Tile& tile, DrawMode mode) override
    {
        TileView::OnUpdateTile(tile, mode);
        ground->SetColor({});
        // Comes after the base update, because the template gives the same image as background and
        // as ground, and the last sprite set is the one that stays. (0, 0) gets board_sell_2 and
        // its neighbours board_sell_1, like a chessboard.
        ground->SetSprite((tile.X() + tile.Y()) % 2 ? "board_sell_1" : "board_sell_2");
    }

private:
    Weak<Engine::Image> ground;
};

class SampleBoardView : public PlayGameView
{
    DESCRIBE(SampleBoardView, PlayGameView, frame)

public:
    void OnLoadCompleted() override
    {
        PlayGameView::OnLoadCompleted();
        SetMaskSprite(CreateMaskSprite(1));
        // Rows above the highest tile that can be shown are left out of the frame. If that tile is
        // at y = 6, highest is 7 and the frame is 7 * 76 + 20 = 552 high. The width always takes
        // in every column.
        int highest = 0;
        for (const Tile* tile : Controller()->Tiles())
            if (tile->CanShow(DrawMode::GAME)) highest = std::max(highest, tile->Y() + 1);
        frame->SetLocalPosition(GetCenterVector());
        frame->SetSize(TileSize() * Engine::Vector2(float(Controller()->Width()), float(highest)) + Engine::Vector2(20, 20));
    }

private:
    Weak<Engine::Node> frame;
};

/// Plays a level as a page does: hears the touches, and steps the level once a frame.
class SamplePlayer : public Engine::Component
{
    DESCRIBE(SamplePlayer, Engine::Component)

public:
    Ref<SampleLevel> level;
    EditorTouch touch;
    std::function<void()> onFrame;

protected:
    void OnUpdate() override
    {
        // The tree is built before a level exists, so frames may pass with nothing to play.
        if (!level) return;
        if (const std::optional<TouchData> gesture = touch.Update())
        {
            std::vector<Tile*> tiles;
            // Every object touched must carry a TileView; this is not checked here.
            for (const Weak<Engine::Node>& node : gesture->SelectedObjects) tiles.push_back(node->Get<TileView>()->GetTile().Get());
            level->HandleUserInput(tiles);
            // Marks the touch as used up, so the same swipe is not handed over again in the next
            // frame.
            touch.RemoveTouchInfo(gesture->TouchId);
        }
        // After the input, so a swipe takes effect in the frame in which it is noticed; onFrame
        // then sees the outcome.
        level->Update();
        if (onFrame) onFrame();
    }
};

inline const std::map<std::string, std::string, std::less<>>& SampleTemplates()
{
    static const std::string piece = "<node name='Piece'><Recycler/><SamplePieceView image='Image'/>"
                                     "<node name='Image'><Image/></node></node>";
    static const std::string plain = "<node name='Plain'><Recycler/><EntityView/></node>";
    // Built on the first call and kept to the end of the program, so the returned reference stays
    // good. piece and plain must stand above it, as their text is copied in. Pieces share one
    // template with an image; belts, portals and other entities without a picture share the bare
    // one.
    static const std::map<std::string, std::string, std::less<>> templates{
        {"0/Tile", "<node name='Tile'><Recycler/><SampleTileView displayParent='Entities' background='Ground' ground='Ground'/>"
                   "<node name='Ground'><Image sortingLayer='Game' sortingOrder='-1100'/></node><node name='Entities'/></node>"},
        {"0/Mission", "<node name='Mission'><Recycler/><MissionView goalCount='Count'/>"
                      "<node name='Count' pos='70 0' size='120 60'><Text size='44' align='Left' sortingLayer='GameEffect' outline='3'/>"
                      "</node></node>"},
        {"0/DefaultCreator", plain},
        {"0/NormalConveyor", plain},
        {"0/EntrancePortal", plain},
        {"0/ExitPortal", plain},
        {"0/RectPathfinder", plain},
        {"0/NormalPiece", piece},
        {"0/LinePiece", piece},
        {"0/BombPiece", piece},
        {"0/RainbowPiece", piece},
        {"0/FlyAwayPiece", piece},
        {"0/CrossPiece", piece},
        {"0/LinePieceEffect", "<node name='LinePieceEffect'><Recycler/><DefaultEffect/></node>"},
        {"0/SampleBoard", "<node name='SampleBoard'><SampleBoardView frame='CameraOffset/Frame'/><SamplePlayer/>"
                          "<node name='CameraOffset'><node name='Tiles'/>"
                          "<node name='GameSpriteMask'><SpriteMask/></node>"
                          "<node name='Frame'><Image sprite='board_frame' mode='Sliced' sortingLayer='Game' sortingOrder='-1090'/></node>"
                          "</node>"
                          "<node name='Missions' pos='-40 480'/></node>"}};
    return templates;
}

}
