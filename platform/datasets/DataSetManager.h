#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Event.h"

namespace Q7NModule::DataSetManager
{

/// A whole set of level files.
struct DataSet
{
    DESCRIBE_RECORD(DataSet, postfix, portion, isLevelSet)
    std::string postfix;
    int portion = 0; // its weight in the draw
    bool isLevelSet = false;
};

/// What becomes of a player who has updated the game: he keeps his set, gets the master set, or is drawn anew.
NAMED_ENUM(UpdateOption, MaintainDataSet, MergeToMaster, ShuffleAll)

struct DataSetHandler
{
    DESCRIBE_RECORD(DataSetHandler, dataSets, updateOption)
    std::vector<DataSet> dataSets;
    UpdateOption updateOption = UpdateOption::MaintainDataSet;
};

/// Which set this player plays: drawn by weight, always the same for one device, unless a developer has chosen one or the rule for
/// updates says otherwise. Of sets with one postfix the first counts.
class DataSetManager
{
public:
    static constexpr const char* MasterSetName = "MASTER";
    static constexpr std::string_view FilePath = "assets/datasetmanager.json", ManualSetKey = "DataSet_ManualSet";
    static inline Engine::Event<const DataSet&> OnDataSetChanged;

    static void InitDataSet() { CalculateDataSet(); }

    /// Of the set in force, after the choice by hand and the rule for updates.
    static std::string GetPostfix();
    static const DataSet& CurrentSet(); // and remembers it as the last one

    static const DataSetHandler& Handler(); // read once
    static const std::vector<DataSet>& Sets() { return Handler().dataSets; }
    static std::vector<std::string> Postfixes();

    /// Empty for none. It lasts from start to start, and takes effect at the next GetPostfix.
    static std::string ManualPostfix();
    static void SetManualPostfix(std::string_view postfix);
    static void ChangeToNextDataSet(bool onlyLevelSet);

    static void SetDataSet(const DataSet& set);
    static void SetDataSet(std::string_view postfix); // nothing happens when no set has it

    static std::string LastDataSet();
    static void SetLastDataSet(std::string_view postfix);
    static bool IsOldPlayer(); // he has installed another version than this one

    static void CalculateDataSet();
    static DataSetHandler LoadDataSetHandler(); // the default one, logged, when the file is missing or wrong
    static std::string LoadJson();
    static DataSetHandler GetDefault() { return {{{MasterSetName, 100, true}}}; }

private:
    static const DataSet* Find(std::string_view postfix);

    static inline std::optional<DataSet> currentSet;
};

}

using Q7NModule::DataSetManager::DataSetManager;
