#pragma once

#include "match3/verification/ILevelVerify.h"

namespace Gildrake
{

/// No shade lies under what never leaves its tile.
class ShadePlacementVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// A boss shares no tile with what would keep him from it.
class BossPieceOverlapVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// No two colour locks have the same place in the queue.
class CollectColorLockVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// A creator has its tile to itself.
class CreatorVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Holes hold nothing but creators and walls.
class InvisibleTileVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Mystery pieces have something in them.
class MysteryPieceVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Spreaders are set to one of the game's choices.
class PermanentPieceSpreaderVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Puzzles are both on the board and in a mission, or in neither.
class PuzzleVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// There are moves to make.
class MoveCountVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// There are colours for the pieces that fall in.
class ColorVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Each star asks for more points than the one before.
class ScoreVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Time bombs can go off before the moves run out.
class TimeBombCountVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Time bombs that come in play have a count.
class TimeBombPieceCreationVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Covers lie only where they can.
class DurableCoverVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
    virtual bool CanDurableCoverExistOn(const Tile& tile) const { return tile.HasEntity(EntityIndex::NORMAL_PIECE); }
};

}
