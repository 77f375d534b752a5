#pragma once

#include "platform/datasets/DataSetManager.h"

/// Which side of a comparison of level sets the player is on. None is running: there is only one.
struct ABTest
{
    enum class DataSet { Master };

    static DataSet Current() { return DataSet::Master; }
    static bool CurrentSetIs(DataSet dataSet) { return dataSet == Current(); }
    static std::string CurrentLevelSetName()
    {
        DataSetManager::GetPostfix(); // a choice by hand takes effect
        return DataSetManager::MasterSetName;
    }
};
