/*
 * Checks which data set a player is given: by the draw when he is new, by the update option when
 * he has played before, or by a choice made by hand. Ship writes the configuration, StartAfter
 * stores the last set and initializes the manager again, and the answer is read back from its
 * static methods. The last set, the install version and the manual choice outlive a single call,
 * so the steps within a test build on each other.
 */
#include "foundation/utility/UserUniqueIndex.h"
#include "platform/core/Profile.h"
#include "platform/datasets/DataSetManager.h"
#include "sandbox/Sandbox.h"
#include "tests/foundation/FoundationTest.h"

struct DataSetTest : FoundationTest
{
    DataSetTest() { Sandbox::Install(); }
    ~DataSetTest() override { Sandbox::Remove(); }

    /// The draw gives this device B, by a hair.
    void Ship(std::string_view updateOption)
    {
        // With an index of 37 the portions are 37, 1 and 62: A covers 0 to 36, B just 37, and
        // MASTER the rest up to 99.
        const int index = Q7NModule::Utility::UserUniqueIndex::GetUniqueIndex(100);
        // The option goes in without quotes, so the caller passes either a quoted name or a bare
        // number.
        WriteAsset("datasetmanager.json", fmt::format(R"({{"updateOption": {}, "dataSets": [{{"postfix": "A", "portion": {}}},
            {{"postfix": "B", "portion": 1, "isLevelSet": true}}, {{"postfix": "MASTER", "portion": {}}}]}})",
                                                      updateOption, index, 99 - index));
    }
    static std::string StartAfter(std::string_view lastSet)
    {
        DataSetManager::SetLastDataSet(lastSet);
        DataSetManager::InitDataSet();
        return DataSetManager::GetPostfix();
    }
};

TEST_F(DataSetTest, AnOldPlayerKeepsHisSetWhileItExists)
{
    Ship("\"MaintainDataSet\"");
    EXPECT_EQ(StartAfter("A"), "B") << "a new player is drawn";
    EXPECT_TRUE(Said("MASTER세트는 반드시"));
    // An early install version is what makes him an old player; before this line the last set was
    // ignored.
    Vorteq::Profile::SetInstallVersion("0.0.1");
    EXPECT_EQ(StartAfter("A"), "A");
    EXPECT_EQ(DataSetManager::GetPostfix(), "A");
    EXPECT_EQ(Vorteq::Profile::Prefix(), ".A");
    // A set that has left the file leads to MASTER and not to a new draw, which would give B.
    EXPECT_EQ(StartAfter("Gone"), "MASTER");
}

TEST_F(DataSetTest, AChoiceByHandHoldsAgainstTheRuleForUpdates)
{
    Ship("1");
    Vorteq::Profile::SetInstallVersion("0.0.1");
    EXPECT_EQ(StartAfter("A"), "MASTER");
    // The step wraps around from MASTER, the last in the file, to A.
    DataSetManager::ChangeToNextDataSet(false);
    // Asked twice, because reading the choice must not use it up.
    for (int call = 0; call < 2; ++call) EXPECT_EQ(DataSetManager::GetPostfix(), "A");
    DataSetManager::ChangeToNextDataSet(true);
    EXPECT_EQ(DataSetManager::ManualPostfix(), "B");

    Engine::Store::Main().SetString("DataSet_ManualSet", "Gone");
    EXPECT_EQ(DataSetManager::GetPostfix(), "B");
    EXPECT_EQ(DataSetManager::ManualPostfix(), "");
}

TEST_F(DataSetTest, AWrongFileLeavesTheMasterSet)
{
    // Not JSON at all, no MASTER, and MASTER twice.
    for (const char* text : {"{", R"({"dataSets": [{"postfix": "A"}]})", R"({"dataSets": [{"postfix": "MASTER"}, {"postfix": "MASTER"}]})"})
    {
        WriteAsset("datasetmanager.json", text);
        EXPECT_EQ(Engine::ToJson(DataSetManager::LoadDataSetHandler()), Engine::ToJson(DataSetManager::GetDefault()));
        EXPECT_TRUE(Said("json으로 파싱하는 데"));
    }
}
