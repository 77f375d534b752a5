#pragma once

#include "engine/animation/Animation.h"
#include "engine/core/Event.h"
#include "game/events/daily_dice_quest/BoardGame.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/bubbles/MessageBubble.h"

namespace Custom::DailyDiceQuest
{

/// A biscuit that gives way under the figure. On some floats a gift.
class DiceTileView : public BoardGame::BoardGameTileView
{
    DESCRIBE(DiceTileView, Component, animator, place, gift, drawer)

public:
    Vector3 TokenPos() const override { return place->Position(); }
    void SetView(BoardGame::BoardGameTile& tile, bool isTokenOn) override;
    void OnLiftedFromTile() override { animator->Play("up"); }
    void OnSteppedOnTile() override { animator->Play("down"); }
    Task<> OnArrive() override;

protected:
    Task<> FlyReward(RewardInfo reward, Vector3 offset = {}, float size = 0.8f);

    Animator animator{"idle", "downIdle", "up", "down"};
    Weak<Node> place; // where the figure stands
    Weak<Node> gift;
    Weak<RewardDrawer> drawer;
    Weak<BoardGame::BoardGameTile> tile;
};

/// With a box that opens once a day.
class DiceBoxTileView final : public DiceTileView
{
    DESCRIBE(DiceBoxTileView, DiceTileView, box)

public:
    void SetView(BoardGame::BoardGameTile& tile, bool isTokenOn) override;
    Task<> OnArrive() override;

private:
    Animator box{"ready", "open", "opened"};
};

/// The goal of the day. Its popup comes before the gifts fly out.
class DiceChestTileView final : public DiceTileView
{
    DESCRIBE(DiceChestTileView, DiceTileView, chest)

public:
    void SetView(BoardGame::BoardGameTile& tile, bool isTokenOn) override;
    Task<> OnArrive() override;

private:
    Animator chest{"ready", "open", "opened"};
};

/// The little one who hops round the ring.
class BabyMarsh final : public BoardGame::BoardGameTokenView
{
    DESCRIBE(BabyMarsh, Component, animator, figure, words)

public:
    void Init(Vector3 place, BoardGame::BoardGameDirectionType direction) override;
    Task<> AnimMove(Vector3 place, BoardGame::BoardGameDirectionType direction, bool isArrive) override;
    void ShowToastMessageWhenClear();

private:
    void SetDirection(BoardGame::BoardGameDirectionType direction);

    Animator animator{"idle", "reward", "move"};
    Weak<Node> figure;
    Weak<MessageBubble::MessageBubble> words;
};

class DiceBoardView final : public BoardGame::BoardGameView
{
    DESCRIBE(DiceBoardView, Component, tiles, marsh, pitch)

public:
    Event<> Arrived;

    void Initialize();
    void ShowToastMessageWhenClear() { marsh->ShowToastMessageWhenClear(); }

protected:
    void OnArrive() override;

private:
    static constexpr int TileIndexWhenClearSeason = 13; // before the chest
    static Vector2 PlaceOf(int tile); // in tiles, from the middle
    void MakeTiles();

    Weak<Node> tiles;
    Weak<BabyMarsh> marsh;
    float pitch = 96;
    std::vector<Weak<BoardGame::BoardGameTileView>> views;
};

}
