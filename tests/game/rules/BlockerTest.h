/*
 * Builds a level from a text sketch, lets tests hit its tiles and reads back durability, counts
 * and goals. Load must come before the other calls, since they use the level without a check, and
 * it can be called again for a fresh board. Time stands still unless Wait updates the level, which
 * Load and Hit also do.
 */
#pragma once

#include "tests/game/rules/DrawnLevel.h"
#include "tests/Ground.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/SketchWords.h"

#include <gtest/gtest.h>

namespace Custom
{

/// A drawn level on which single blockers are hit.
class BlockerTest : public testing::Test
{
protected:
    ~BlockerTest() override { End(); }
    // Called before each new load and from the destructor; the level is null when nothing has been
    // loaded.
    void End()
    {
        if (level) level->DestroySelf();
    }

    void Load(const std::string& sketch)
    {
        End();
        EntityScoreManager::Load();
        level = New<DrawnLevel>(game, *view);
        // The fixed head sets moves and colours, so a sketch begins with its goals.
        LevelSketch::Load(*level, "moves 20\ncolors red yellow green blue purple orange\n" + sketch);
        Wait(1);
    }
    /// In the lower left corner, with a red piece to the right of it.
    void LoadOne(const std::string& words)
    {
        // A size must be the last word, since the ending picks the drawing: a wide piece takes the
        // quoted tile as well, and the red one moves to x = 2.
        Load("goal any 99\nK = " + words + "\ngbyp\nyprb\n" + (words.ends_with("2x2") ? "K\"rg\n" : "Krbg\n"));
    }
    void Wait(int frames)
    {
        for (int i = 0; i < frames; ++i) level->Update();
    }

    Tile& At(int x, int y) const { return *level->GetTile(x, y); }
    // The default ability is built anew for each call, so repeated hits come from different
    // abilities; pass one object to hit several tiles with the same one.
    void Hit(int x, int y, Ref<Ability> ability = New<HitOneTileAbility>(false, HitType::ABILITY))
    {
        At(x, y).Hit(*level, HitType::ABILITY, ability).Start();
        // Puts the next hit into a later frame, which matters to pieces that take one hit a frame.
        Wait(2);
    }
    /// Of the piece there; -1 for one that has none, or for none.
    int Left(int x, int y) const
    {
        const IDurability* durable = At(x, y).Piece() ? At(x, y).Piece()->As<IDurability>() : nullptr;
        return durable ? durable->Durability() : -1;
    }
    int Count(const std::string& words) const
    {
        // The words become a sample entity, and a tile counts if it holds one of the same index,
        // display type and durability. They must name something that has durability.
        const Ref<Entity> wanted = SketchWords(game).Read(SketchWords::Split(words));
        return int(std::ranges::count_if(level->Tiles(), [&](const Tile* tile)
        {
            const Entity* found = tile->GetEntity(wanted->Index(), wanted->DisplayType());
            return found && found->As<IDurability>()->Durability() == wanted->As<IDurability>()->Durability();
        }));
    }
    /// How it takes a hit on its tile, and what splashes over from one beside it.
    struct Answers
    {
        // Tables fill this by position, so the order must stay.
        HitResult direct, match, rainbow, line;
    };
    static constexpr HitResult Worn{true, false, true}, Broken{true, true, true}, None = HitResult::NONE, Stopped = HitResult::PREVENT;
    void ExpectAnswers(const std::string& words, const Answers& expected)
    {
        SCOPED_TRACE(words);
        LoadOne(words);
        // Splashes go to a clone, so that three in a row do not wear the piece on the board; the
        // direct hit comes last because it does.
        const auto splash = [&](HitType type)
        { return At(0, 0).Piece()->Clone()->SplashHit(*level, At(1, 0), type, nullptr, At(0, 0), nullptr).ToString(); };
        EXPECT_EQ(splash(HitType::MATCH), expected.match.ToString());
        EXPECT_EQ(splash(HitType::RAINBOW), expected.rainbow.ToString());
        EXPECT_EQ(splash(HitType::LINE), expected.line.ToString());
        EXPECT_EQ(At(0, 0).Piece()->Hit(*level, At(0, 0), HitType::ABILITY, nullptr).ToString(), expected.direct.ToString());
    }
    int Remain() const { return level->Missions().front()->GetRemainCount(*level); }

    // Load hands the game and the view to the level, so they are declared before it and outlive
    // it.
    CustomGameInitializer game;
    Ref<InstantView> view = New<InstantView>();
    Ref<DrawnLevel> level;
};

}
