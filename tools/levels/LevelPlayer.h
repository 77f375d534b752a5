#pragma once

#include "game/levels/PlayPageParam.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/PlayGameController.h"
#include "match3/verification/ILevelVerify.h"

/// A level as its JSON text has it, read once and begun many times.
class LoadedLevel
{
public:
    LoadedLevel(const std::string& json); // throws for a text that is no level

    /// Loads it, with all that follows from it.
    void LoadInto(Gildrake::GameController& level) const;

private:
    Engine::Ref<Gildrake::GameController> read; // and not initialized
};

/// Lets the solver play levels to their end without showing them, to see how hard they are.
class LevelPlayer
{
public:
    enum class Care {
        Careless, // takes any move that there is
        Careful // takes the one that looks best for the goals
    };

    struct Result
    {
        bool isWon = false;
        bool isStuck = false; // lost since no shuffle could bring a move about
        int moves = 0, movesLeft = 0, shuffles = 0;
        int stars = 0; // by the points before those for the moves that are left
        std::array<int, Custom::CustomColorIndex::Count> hitPieces{}; // plain ones, by colour
        std::array<int, 3> madeBoosters{}; // lines, bombs, rainbows
        std::array<int, 3> mergedBoosters{}; // two lines, two bombs, one of each
    };

    static constexpr int UsualCascadingRate = 40;

    explicit LevelPlayer(Gildrake::IGameInitializer& game, int cascadingRate = UsualCascadingRate);

    /// Puts a level's JSON text on the board, which becomes the current one. Throws for a text that is no level.
    static void Load(Gildrake::IGameController& board, const std::string& level);

    // A JSON text will do for these, but who plays a level often loads it first.

    /// The level, just started. With a number of moves it has these instead of its own.
    Engine::Ref<Gildrake::PlayGameController> Begin(const LoadedLevel& level, int seed, int moves = 0) const;

    /// Begins it and plays it. Throws when it does not come to an end.
    Result Play(const LoadedLevel& level, Care care, int seed, int moves = 0) const;

    /// Of so many plays, in percent.
    int WinShare(const LoadedLevel& level, Care care, int plays) const;

    /// Adds what the game's verifiers find in a level of that kind.
    void Verify(const std::string& level, int number, Gildrake::AllLevelVerifyResult& findings,
                Custom::LevelPlayMode kind = Custom::LevelPlayMode::Normal) const;

private:
    Gildrake::IGameInitializer& game;
    int cascadingRate;
};
