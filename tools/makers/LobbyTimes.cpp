#include "foundation/utility/TimeTracks.h"
#include "game/lobby/LevelPage.h"
#include "ui_framework/makers/CheatManager.h"

using namespace Engine;
using Q7NModule::Fennix::CheatManager;

namespace
{

/// A button of the Cheat tab while the lobby is shown. What it writes stands in the Log tab.
class LobbyTimes : public Object
{
    DESCRIBE(LobbyTimes, void, ShowTimeTrackLog)

public:
    static void ShowTimeTrackLog()
    {
        for (const std::string& times : Q7NModule::Utility::TimeTracks::Latest()) Q7NLogger::Log("{}", times);
    }
    static LobbyTimes& Instance()
    {
        [[clang::no_destroy]] static const Ref<LobbyTimes> instance = New<LobbyTimes>();
        return *instance;
    }
};
REGISTER(LobbyTimes, {"Cheat", "ShowTimeTrackLog", "Show TimeTrack Log"})

const ListEntry comes(LevelPage::AfterSetup, LevelPage::Setup::Others,
                      [](LevelPage&) { CheatManager::AddCheatButtons(LobbyTimes::Instance()); });
const ListEntry goes(LevelPage::Leaving, 90, [] { CheatManager::RemoveCheatButtons(LobbyTimes::Instance()); });

}
