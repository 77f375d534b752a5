/*
 * Checks the way of level data into a CSV sheet or spreadsheet and of the allowed moves back into
 * the level files. Tests start from the small levels that the fixture writes, feed rows through
 * Import, and read the outcome with Moves, which exports the folder again. A check of moves
 * therefore leans on the exporter as well as on the importer.
 */
#include "tools/authoring/LevelSheet.h"
#include "engine/store/Folders.h"
#include "foundation/config/Configuration.h"
#include "game/Prelude.h"
#include "match3/play/ScoreTables.h"
#include "tests/Ground.h"
#include "tests/sandbox/SandboxTest.h"
#include "tools/editor/LevelFile.h"
#include "tools/levels/LevelSketch.h"
#include "tools/makers/SheetManager.h"

namespace Custom
{

class LevelSheets : public SandboxTest
{
protected:
    LevelSheets()
    {
        EntityScoreManager::Load();
        // The last test opens its sheet manager on this same folder, which is how it sees what
        // Export has written.
        Q7NModule::ConfigurationSystem::Configuration::Set<std::string>("LevelSheet_Id", Ground::Folder() / "sheets");
        // Level 4 is left out on purpose: the levels are taken in a row from 1, so the gap hides
        // level 5 and an export has the titles and three rows. The sketch is three cells wide and
        // two high, hence the "3,2" that Import writes and Moves looks for.
        for (const int level : {1, 2, 3, 5})
            WriteFile(LevelFile::Of(folder, level),
                      LevelSketch::ToJson("moves 20\ncolors red blue green\ngoal red 7\nset score isAuto=false scores=[10,20,30]\n"
                                          "W = waffle durability=2\nWW-\n*?@\n"));
    }

    std::vector<std::string> ExportedLines() const
    {
        std::vector<std::string> lines;
        std::filesystem::path sheet;
        CustomLevelExporter::ExportToFile(folder, sheet);
        std::istringstream text(ReadFile(sheet));
        // Cuts the carriage return of a CRLF ending. Where there is none, find gives npos and
        // substr keeps the whole line.
        for (std::string line; std::getline(text, line);) lines.push_back(line.substr(0, line.find('\r')));
        return lines;
    }

    /// The rows are of the first levels, or of these. A null is a blank line.
    SheetReport Import(std::initializer_list<const char*> cells, std::vector<std::string> levels = {"1", "2", "3", "4"}) const
    {
        std::string text = Titles + "\n";
        // The index advances for a null as well, so a blank line uses up its level: in {"25",
        // nullptr, "31"} the last cell belongs to level 3. More cells than levels make at() throw.
        for (size_t i = 0; const char* cell : cells)
            text += (cell ? fmt::format("{},1,1,NORMAL,3,2,{},x", levels.at(i), cell) : "") + "\r\n", ++i;
        WriteFile(LevelSheet::File("Import"), text);
        return CustomLevelImporter::ImportFromFile(folder);
    }

    std::string Moves() const
    {
        std::string moves;
        // Takes the three characters after the size, which fits moves of two digits:
        // "1,1,1,NORMAL,3,2,20," yields "20,". Other lengths would garble the result.
        for (const std::string& line : ExportedLines() | std::views::drop(1)) moves += line.substr(line.find("3,2,") + 4, 3);
        return moves;
    }

    // Both are set before the constructor's body runs, which already needs the folder.
    const std::string folder = Ground::Folder() / "levels", Titles = "Index,Theme,Index in theme,Difficulty,width,height,Allowed Moves";
};

TEST_F(LevelSheets, HaveARowForEachLevelUnderTheRightLabels)
{
    const std::vector<std::string> lines = ExportedLines();
    ASSERT_EQ(lines.size(), 4);
    EXPECT_TRUE(lines[0].starts_with("Index,Theme,Index in theme,Difficulty,width,height,Allowed Moves,Mission,")) << lines[0];
    EXPECT_TRUE(lines[3].starts_with("3,1,3,NORMAL,3,2,20,")) << lines[3];
    EXPECT_TRUE(lines[3].ends_with(",7,3,0,0,0,0,0,0,0,0,0,0,0,0,0,2,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,1,1,0,10,20,30")) << lines[3];
    EXPECT_EQ(lines[3].find("NONE"), std::string::npos);
}

TEST_F(LevelSheets, CountTheCellsThatHoneyHasToCover)
{
    WriteFile(LevelFile::Of(folder, 1), LevelSketch::ToJson("moves 20\ngoal honey\nH = piece, honey\nH??\n???\n"));
    const std::string row = ExportedLines().at(1);
    // The sketch has 3 * 2 = 6 cells and one holds honey from the start, so 5 are left to cover.
    EXPECT_NE(row.find("(SPREAD),5,"), row.npos) << row;
}

TEST_F(LevelSheets, ChangeMovesOnlyWhenAllRowsAreSound)
{
    const std::string second = ReadFile(LevelFile::Of(folder, 2));
    // A sound change to 25 stands ahead of each wrong cell, so an importer that wrote row by row
    // would show up in the moves below.
    for (const char* wrong : {"0", "-4", "", "12x", "999999999"}) EXPECT_THROW(Import({"25", "20", wrong, "31"}), SheetTrouble) << wrong;
    // A blank line with a row after it is an error, whereas one at the end, as in the next import,
    // just ends the list.
    EXPECT_THROW(Import({"25", "20", nullptr, "31"}), SheetTrouble);
    EXPECT_EQ(Moves(), "20,20,20,");
    Import({"25", "20", "31", nullptr});
    EXPECT_EQ(Moves(), "25,20,31,");
    // Level 2 was given the 20 it already had, so its file has to keep the very same text.
    EXPECT_EQ(ReadFile(LevelFile::Of(folder, 2)), second);
    // Here a bare carriage return ends the lines. Two rows reach levels 1 and 2, and level 3 keeps
    // its 31.
    WriteFile(LevelSheet::File("Import"), Titles + "\r1,1,1,NORMAL,3,2,26,x\r2,1,1,NORMAL,3,2,27,x\r");
    CustomLevelImporter::ImportFromFile(folder);
    EXPECT_EQ(Moves(), "26,27,31,");
    WriteFile(LevelSheet::File("Import"), "Note," + Titles + "\n,1,1,1,NORMAL,3,2,28\n"); // the seventh column has the heights now
    EXPECT_THROW(CustomLevelImporter::ImportFromFile(folder), SheetTrouble);
    EXPECT_EQ(Moves(), "26,27,31,");
}

TEST_F(LevelSheets, GiveNoLevelTheMovesOfAnother)
{
    EXPECT_THROW(Import({"25", "26", "27"}, {"1", "3", "2"}), SheetTrouble) << "it was sorted";
    EXPECT_THROW(Import({"25", "27"}, {"1", "3"}), SheetTrouble) << "it has lost a row";
    EXPECT_EQ(Moves(), "20,20,20,");
    // Rows with an empty or blank index count by their place, so these go to levels 2 and 3.
    Import({"25", "26", "27"}, {"1", "", " "});
    EXPECT_EQ(Moves(), "25,26,27,");
}

TEST_F(LevelSheets, SayWhatWasLeftOut)
{
    const auto says = [](const SheetReport& report, const char* text, bool isWhole)
    {
        EXPECT_NE(report.text.find(text), std::string::npos) << report.text;
        EXPECT_EQ(report.isWhole, isWhole) << report.text;
    };
    says(Import({"25", "20", nullptr}), "2 levels read, 1 changed. Level 3 and those after it keep their moves.", true);
    // Level 1 has had its 25 since the import before, so just levels 2 and 3 count as changed. The
    // fourth row finds no level, though level 5 exists, and the report is not whole.
    says(Import({"25", "21", "22", "23"}), "3 levels read, 2 changed. There is no level 4", false);
    WriteFile(LevelFile::Of(folder, 2), "{\"width\": 3");
    // Unlike a wrong cell, an unreadable level file does not undo the import: level 1 before it
    // gets its 31.
    says(Import({"31", "32", "33"}), "1 levels read, 1 changed. Level 2 ", false);
    EXPECT_EQ(Moves(), "31,");
    std::filesystem::path sheet;
    says(CustomLevelExporter::ExportToFile(folder, sheet), "Level 2 cannot be read", false);
}

TEST_F(LevelSheets, AreNotMadeOrReadWithoutAnyLevel)
{
    std::filesystem::path sheet;
    // This has to come before any Import, which puts a file into the very folder that a failed
    // export must not have made.
    EXPECT_THROW(CustomLevelExporter::ExportToFile(folder + "/elsewhere", sheet), SheetTrouble);
    EXPECT_FALSE(std::filesystem::exists(LevelSheet::File("Import").parent_path()));
    EXPECT_THROW(Import({nullptr}), SheetTrouble);
    WriteFile(LevelSheet::File("Import"), "Index;Theme\n1;1;1;NORMAL;3;2;25;x\n");
    EXPECT_THROW(CustomLevelImporter::ImportFromFile(folder), SheetTrouble);
}

TEST_F(LevelSheets, GoIntoTheSpreadsheetAndBringOtherMovesBack)
{
    const auto sheets = New<Q7NModule::GoogleSpreadSheet::GoogleSheetManager>(Ground::Folder() / "sheets");
    Await(CustomLevelExporter::Export(folder));
    const auto rows = *Await(sheets->GetDataRange(Await(sheets->GetSheetNames())->at(0)));
    ASSERT_EQ(rows.size(), 4);
    EXPECT_EQ(rows[0][6], "Allowed Moves");
    EXPECT_EQ(rows[3][6], "20");

    ASSERT_TRUE(Await(sheets->CreateSheet("Import")));
    // Row and column count from 1 here, so 7 is the column read as [6] above. No index is filled
    // in, and the rows go by their place.
    ASSERT_TRUE(Await(sheets->SetColumn("Import", 2, 7, {"25", "20", "31"})));
    Await(CustomLevelImporter::Import(folder));
    EXPECT_EQ(Moves(), "25,20,31,");
}

}
