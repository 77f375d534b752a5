#include "sandbox/Visitor.h"

#include "engine/store/Folders.h"
#include "game/lobby/Lobby.h"
#include "sandbox/ClearedLevels.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

static bool isHere = false;

Visitor::Visitor()
{
    isHere = true;
    Engine::Folders::SetWorks(Engine::Folders::Data()); // or what a tester saves in the editors would be gone with him
    Engine::Folders::SetData(folder.Path / "phone");
    Settings::MoveTo(folder.Path / "sandbox");
    Settings::Set("cleared", std::to_string(ClearedLevels));
    if (Settings::Get("notifications").empty()) Settings::Set("notifications", "allow"); // he is not asked
}

Visitor::~Visitor() { isHere = false; }

static const Engine::ListEntry seesNoOffers(Lobby::BeforeSetup, 9002, []
{
    if (isHere) HaveSeenAllOffers(); // or they would lie over what he has come to see
});

}
