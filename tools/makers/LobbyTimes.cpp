/*
 * Adds a button to the level page's cheats that writes the latest time tracks to the log, one line
 * for each.
 */
#include "foundation/utility/TimeTracks.h"
#include "game/lobby/LevelPage.h"
#include "ui_framework/makers/CheatManager.h"

using namespace Engine;
using Q7NModule::Fennix::CheatManager;

static void ShowTimeTrackLog() // in the Log tab
{
    for (const std::string& times : Q7NModule::Utility::TimeTracks::Latest()) Q7NLogger::Log("{}", times);
}

static const ListEntry showsTimes(CheatManager::Beside, 10, CheatManager::On<LevelPage>({"Show TimeTrack Log", ShowTimeTrackLog}));
