#include "engine/core/Program.h"
#include "foundation/logging/Debugger.h"
#include "foundation/utility/Define.h"
#include "game/Prelude.h"
#include "platform/core/Profile.h"

// A player's console is silent unless his user level says otherwise; a developer's build keeps its own.
static const AtStart keepsTheDevelopersConsole(StartStage::BeforeSplash, []
{
    if (Q7NModule::Utility::Define::IS_DEPLOY) return;
    const auto switchOn = []
    {
        Q7NLogger::SetEnableLocalLog(true);
        Q7NPlatform::Diagnostics::Debugger::SetEnableLocalLog(true);
    };
    switchOn();
    Vorteq::Profile::OnCompleteSetUserLv.Add(switchOn);
});
