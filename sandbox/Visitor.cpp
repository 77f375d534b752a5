#include "sandbox/Visitor.h"

#include "engine/store/Folders.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

Visitor::Visitor()
{
    Engine::Folders::SetData(folder.Path / "phone");
    Settings::MoveTo(folder.Path / "sandbox");
    Settings::Set("cleared", std::to_string(ClearedLevels));
    if (Settings::Get("notifications").empty()) Settings::Set("notifications", "allow"); // he is not asked
}

}
