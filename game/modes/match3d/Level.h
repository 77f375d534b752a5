#pragma once

#include "engine/core/Describe.h"
#include "game/Prelude.h"

namespace Custom::Match3D
{

/// How many sweets of a kind there are, or are to be collected. A kind is named as its mesh.
struct PieceCount
{
    DESCRIBE_RECORD(PieceCount, kind, count)
    std::string kind;
    int count = 0;

    std::string Icon() const; // the sprite of its kind
    bool IsSweet() const; // the build makes meshes of other things too
};

NAMED_ENUM(Difficulty, Normal, Hard, SuperHard, ExtremeHard)

/// A level as its file in assets/sweets/ has it. Where things lie is not in it: the heap is shuffled each time. The program `sweets` makes
/// the files.
struct Level
{
    static constexpr int Count = 100; // of those that players get
    /// By its number in all episodes, from 0. Where a maker has saved one of this number, it is his. Throws when there is nothing in it.
    static Level Load(int index);
    static int CountWithOwn(); // and those that he has added at the end
    void Save(int index) const; // as his

    DESCRIBE_RECORD(Level, seconds, difficulty, author, objects, goals, inFront)
    float seconds = 60;
    Difficulty difficulty = Difficulty::Normal;
    std::string author;
    std::vector<PieceCount> objects, goals;
    std::vector<PieceCount> inFront; // its maker's note: how many of a kind should lie in front. The heap takes no notice

    /// What is wrong with it, in a sentence; empty when it can be won.
    std::string Fault() const;
    int ObjectCount() const;
};

class Ability;

/// A sweet of the level that is being played.
class Sweet final : public Object
{
public:
    enum class State { OnBoard, InTray, Collected, Destroyed };

    explicit Sweet(std::string kind, Ref<Ability> ability = {});
    ~Sweet() override;
    bool IsSpecial() const;
    const std::string kind;
    const Ref<Ability> ability; // only of a special one: it lets it loose when it is tapped, instead of flying into the tray
    State state = State::OnBoard;
    int countedFor = -1; // the goal that has counted it
};

}
