/*
 * Checks, against the tests' own servers, that rows written to a sheet arrive once and in order,
 * and that the sheet manager's calls agree with each other. One test writes through a new
 * SheetWriter per run and reads the result back through the manager. The other takes one sheet
 * from creation to deletion, so its steps build on each other and their order matters.
 */
#include "tests/sandbox/SandboxTest.h"

#include "engine/net/Http.h"
#include "engine/store/Folders.h"
#include "tests/Ground.h"
#include "tools/makers/SheetWriter.h"

using namespace Engine;
using Q7NModule::GoogleSpreadSheet::GoogleSheetManager;

namespace
{

class SheetsTest : public SandboxTest
{
protected:
    /// So many of its requests are answered before an answer is lost.
    static void WriteRows(int from, int to, std::optional<size_t> answered = {})
    {
        const auto writer = New<SheetWriter>("results", "nightly", SheetWriter::Row{"Level", "End"});
        // Forgotten here so that the count below starts afresh for this writer; requests of
        // earlier runs would end the wait too soon.
        Servers::ForgetRequests();
        for (int i = from; i <= to; ++i) writer->Add({std::to_string(i), "WIN"});
        while (answered && Servers::Requests("/sheets").size() < *answered) Program::Step();
        // With 0 the wait above takes no step at all, so the trouble is already set when time
        // first moves on.
        if (answered) Servers::Spoil("/sheets", Trouble::LoseReply);
        Play(20);
        EXPECT_TRUE(writer->IsDone());
    }

    Ref<GoogleSheetManager> sheets = New<GoogleSheetManager>("results");
};

TEST_F(SheetsTest, ARunBeginsBelowTheRowsOfTheLastAlsoWhenAnAnswerIsLost)
{
    WriteRows(1, 40);
    // Four further runs of one row each, 41 to 44, lose an answer after 0, 1, 2 and 3 requests.
    for (const int answered : {0, 1, 2, 3}) WriteRows(41 + answered, 41 + answered, size_t(answered));
    const std::vector<std::vector<std::string>> rows = *Await(sheets->GetDataRange("nightly"));
    // One heading, 40 rows and 4 more make 45. A heading repeated by a later run, or a row sent
    // twice after a lost answer, would break this.
    ASSERT_EQ(rows.size(), 45u);
    EXPECT_EQ(rows[0], (std::vector<std::string>{"Level", "End"}));
    for (size_t i = 1; i < rows.size(); ++i) EXPECT_EQ(rows[i][0], std::to_string(i));
}

TEST_F(SheetsTest, EachOrderDoesWhatItSays)
{
    EXPECT_EQ(Await(sheets->HasSheet("Import")), false);
    EXPECT_EQ(Await(sheets->GetLastRow("Import")), std::nullopt) << "of a sheet that there is not";
    EXPECT_TRUE(Await(sheets->CreateSheet("Import")));
    // The block starts at row 2, column 1, so row 1 exists but stays empty; that is the blank
    // first line in the text expected below. The ampersand, equals sign and non-Latin letters must
    // survive the journey.
    EXPECT_TRUE(Await(sheets->SetRange("Import", 2, 1, {{"a & b", "c=1"}, {"Käse", "치즈"}})));
    EXPECT_TRUE(Await(sheets->SetColumn("Import", 2, 3, {"x", "y"})));
    EXPECT_TRUE(Await(sheets->SetValue("Import", 4, 1, "end")));
    using Cells = GoogleSheetManager::Cells;
    EXPECT_EQ(Await(sheets->GetRow("Import", 2, 1, 3)), (Cells{"a & b", "c=1", "x"}));
    EXPECT_EQ(Await(sheets->GetColumn("Import", 2, 2, 2)), (Cells{"c=1", "치즈"}));
    EXPECT_EQ(Await(sheets->GetValue("Import", 3, 1)), "Käse");
    EXPECT_EQ(Await(sheets->GetLastRow("Import")), 4);
    EXPECT_EQ(Await(sheets->GetFirstEmptyRow("Import")), 5);
    EXPECT_EQ(Await(sheets->GetSheetNames()), Cells{"Import"});
    const std::string shown = Command::Run({"sheet", "Import"}), file = Ground::Folder() / "import.txt";
    EXPECT_EQ(shown, "\t\t\na & b\tc=1\tx\nKäse\t치즈\ty\nend\t\t\n");
    // The added line ends in \r\n, yet must come back with \n alone and with its empty middle cell
    // kept.
    WriteFile(file, shown + "new\t\t3\r\n");
    Command::Run({"sheet", "Import", file});
    EXPECT_EQ(Command::Run({"sheet", "Import"}), shown + "new\t\t3\n") << "it can be taken out, changed and put back";
    EXPECT_TRUE(Await(sheets->DeleteSheetIfExist("Import")));
    EXPECT_EQ(Await(sheets->HasSheet("Import")), false);

    Servers::Spoil("/sheets", Trouble::Stall);
    // Asked while the server stalls and awaited only after the release, so the call must outlast
    // 120 seconds of play. The list is empty because Import was deleted above.
    const auto slow = sheets->GetSheetNames();
    Play(120);
    Servers::Release();
    EXPECT_EQ(Await(slow), Cells()) << "a large sheet takes its time";

    Servers::Spoil("/sheets", Trouble::Garbage);
    // Three outcomes are kept apart: true, false, and no value when the reply cannot be read.
    EXPECT_EQ(Await(sheets->HasSheet("Import")), std::nullopt) << "no answer is no \"no\"";
}

}
