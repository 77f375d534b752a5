/*
 * Checks the step from written level books to the files the game loads. Add takes the text of one
 * book, and Make turns all that was added into a map from path to content. The tests compare that
 * map with the files in assets, follow a gap in the numbers through the tables, and look for the
 * place in error messages.
 */
#include "tools/levels/LevelBook.h"

#include "engine/store/Folders.h"
#include "tools/levels/LevelSketch.h"

#include <gtest/gtest.h>

namespace Custom
{

TEST(LevelBook, TheShippedFilesAreWhatTheSketchesSay)
{
    // A relative path, so the tests have to run in the folder that holds assets.
    const std::filesystem::path assets = "assets";
    for (const auto& [path, text] : LevelBook::Read(assets).Make(Engine::ReadFile(assets / LevelBook::ThemeInfoPath)))
        EXPECT_TRUE(Engine::ReadFile(assets / path) == text) << path << " is out of date: run `levels book assets`";
}

TEST(LevelBook, TheTablesEndBeforeTheFirstLevelThatIsMissing)
{
    LevelBook book;
    // The legend line above level 1 belongs to the book, and it appears in the sketch expected for
    // level 1 below.
    book.Add("a", "W = waffle\nlevel 1: One.\ngoal waffle\nW?\nlevel 2 very hard: Two.\ngoal line 2\n??\n");
    book.Add("b", "level 3 hard: Three.\ngoal blue 5\n??\nlevel 5 hard: Five.\ngoal line 2\n??\n");
    LevelBook::Files files = book.Make(R"({"MaxLevel": 40})");
    EXPECT_EQ(files[LevelBook::ThemeInfoPath], R"({"MaxLevel": 3})");
    // One number per level up to 3: plain is 0, very hard is 2, hard is 1. Level 5 keeps its own
    // file but is in no table, as level 4 is missing.
    EXPECT_EQ(files["levels/MASTER/LevelsDifficulty.txt"], "[0, 2, 1]\n");
    EXPECT_EQ(files["unavailable_zoduv_levels.txt"], "2\n");
    EXPECT_EQ(files["levels/MASTER/000_NORMAL/000_NORMAL/1.json"], LevelSketch::ToJson("goal waffle\nW = waffle\nW?"));
    EXPECT_TRUE(files.contains("levels/MASTER/000_NORMAL/000_NORMAL/5.json"));
}

TEST(LevelBook, AFaultIsNamedWithItsPlace)
{
    const std::pair<const char*, const char*> cases[] = {
        {"level 1\n", "is not like"},
        {"level 1: A.\ngoal jelly\nJ = jelly path=rr\nK = jelly path=l\nJ..K\n", "runs into another"},
        {"level 1: A.\nN = chocolat\ngoal red 1\nN?\n", "line 2: what is chocolat?"},
        {"level 1: A.\nmoves -5\ngoal red 1\n??\n", "line 2: -5 is no number from 1 up"},
        {"level 1: A.\nlevel 1: B.\n", "level 1 is there twice"},
        {"level 4: A.\nsuits green\ngoal red 1\n??\n", "green cannot come"},
        {"level 1: A.\nW = waffle\ngoal red 1\nW?\nlevel 2: B.\ngoal red 1\nW?\n", "file: level 2: line 7: what is W"}};
    // The try block is the loop body, so a case that throws does not keep the next from running.
    // The error may come from Add or from Make.
    for (const auto& [text, message] : cases) try
        {
            LevelBook book;
            book.Add("file", text);
            book.Make("");
            ADD_FAILURE() << text;
        }
        catch (const std::exception& error)
        {
            EXPECT_NE(std::string_view(error.what()).find(message), std::string_view::npos) << error.what();
        }
}

TEST(LevelBook, LayersSideBySideAreThoseOneBelowTheOther)
{
    const std::string head = "goal sugar\ns = sugar\nG = gum\n";
    // Each line holds one row of three layers: "?b  .s  G." is the second row of the first, second
    // and third.
    EXPECT_EQ(LevelSketch::ToJson(head + "// a remark\nr?  s.  ..\n?b  .s  G.\n"),
              LevelSketch::ToJson(head + "r?\n?b\nlayer\ns.\n.s\nlayer\n..\nG.\n"));
}

}
