#pragma once

#include "match3/matching/MatchCondition.h"

namespace Gildrake
{

// The shapes. A game derives from one to make another piece, or none.

/// Three in a row make nothing.
class ThreeStraightMatchCondition : public MatchCondition
{
public:
    static constexpr int CAN_MATCH_COUNT = 2;

    explicit ThreeStraightMatchCondition(bool hasColor);
    bool CanMatch(const MatchInteraction& data) const override;
    std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 0; }
};

/// Four in a row make a line piece that fires across the row.
class FourStraightMatchCondition : public MatchCondition
{
public:
    explicit FourStraightMatchCondition(bool hasColor) : MatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const override;
    Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 30; }
};

/// A shape that consumes all four straight runs.
class WholeCrossMatchCondition : public MatchCondition
{
public:
    std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const override;

protected:
    using MatchCondition::MatchCondition;
};

/// Five in a row make a rainbow piece.
class FiveStraightMatchCondition : public WholeCrossMatchCondition
{
public:
    explicit FiveStraightMatchCondition(bool hasColor) : WholeCrossMatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 50; }
};

/// An L around its corner makes a bomb.
class CornerMatchCondition : public WholeCrossMatchCondition
{
public:
    explicit CornerMatchCondition(bool hasColor) : WholeCrossMatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 40; }
};

/// Three upright and three across make a cross piece.
class CrossMatchCondition : public WholeCrossMatchCondition
{
public:
    explicit CrossMatchCondition(bool hasColor) : WholeCrossMatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 40; }
};

/// The same shapes, L, T and cross, make a bomb.
class ThreeDoubleMatchCondition : public WholeCrossMatchCondition
{
public:
    explicit ThreeDoubleMatchCondition(bool hasColor) : WholeCrossMatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 30; }
};

/// Two by two make a fly-away piece.
class SquareMatchCondition : public WholeCrossMatchCondition
{
public:
    explicit SquareMatchCondition(bool hasColor) : WholeCrossMatchCondition(hasColor) {}
    bool CanMatch(const MatchInteraction& data) const override;
    std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const override;
    Ref<Entity> MakeEntity(IPlayGameController& controller, const MatchInteraction& data) const override;
    int GetHintPriority() const override { return 20; }
};

/// A special piece without colour goes off wherever the player moves it.
class NoColorMatchCondition : public MatchCondition
{
public:
    explicit NoColorMatchCondition(int priority) : MatchCondition(false), hintPriority(priority) {}
    bool CanMatch(const MatchInteraction& data) const override;
    std::vector<Tile*> GetMatchedTiles(const MatchInteraction& data) const override { return {}; }
    int GetHintPriority() const override { return hintPriority; }

private:
    int hintPriority;
};

}
