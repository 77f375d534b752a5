/*
 * Checks the calendar of dated events from two ends: the rows of the Calendar resource must bear
 * names that the code knows and have at least one round, and small made-up sheets must be refused
 * with a JsonError that tells the fault.
 */
#include "game/data/Dated.h"
#include "engine/resources/Resources.h"

using namespace Engine;

namespace
{

TEST(Dated, EveryRowOfTheCalendarIsSoundAndAskedFor)
{
    std::set<std::string> known;
    for (const Dated* dated : Dated::All()) known.insert(dated->Name);
    const Dated::Rows rows = Dated::Read(Resources::Load<TextAsset>("Calendar")->text);
    EXPECT_GT(rows.size(), 5u);
    for (const auto& [name, rounds] : rows)
    {
        EXPECT_TRUE(known.contains(name)) << name;
        EXPECT_GT(rounds.size(), 0u);
    }
}

TEST(Dated, ARowThatCannotBeMeantIsRefused)
{
    // In the last sheet the second round begins on 2027-02-03, the day on which the first ends.
    // One shared day is already an overlap.
    const std::pair<const char*, const char*> sheets[]{
        {R"([{"what": "A", "from": "2027-02-30", "until": "2027-03-01"}])", "\"2027-02-30\" is no date"},
        {R"([{"what": "A", "from": "2027-02-01"}])", "\"\" is no date"},
        {R"([{"what": "A", "from": "2027-02-02", "until": "2027-02-01"}])", "ends before"},
        {R"([{"from": "2027-02-01", "until": "2027-02-01"}])", "no name"},
        {R"([{"what": "A", "from": "2027-02-01", "until": "2027-02-03", "reminders": ["2027-02-04 18:00"]}])", "reminder"},
        {R"([{"what": "A", "from": "2027-02-01", "until": "2027-02-03"}, {"what": "A", "from": "2027-02-03", "until": "2027-02-04"}])",
         "before the last has ended"},
    };
    // The try is the body of the loop, so a refused sheet does not keep the next from being read.
    for (const auto& [sheet, complaint] : sheets) try
        {
            Dated::Read(sheet);
            ADD_FAILURE() << sheet;
        }
        catch (const JsonError& error)
        {
            EXPECT_THAT(error.what(), testing::HasSubstr(complaint));
        }
}

}
