/*
 * Makes a node from a named template, after the caller's check has accepted the template's
 * prototype.
 */
#include "game/lobby/LobbyParts.h"

#include "engine/scene/Template.h"
#include "game/Prelude.h"

Ptr<Node> MakeLobbyPart(const std::string& templateName, Node& parent, bool (*fits)(const Node&))
{
    const Ref<Template> found = Template::Named(templateName);
    // found comes first, as fits needs its prototype.
    if (!Assertion::Check(found && fits(found->Prototype()), fmt::format("{} cannot be a part of {}", templateName, parent.Path())))
        return nullptr;
    return found->Make(&parent).Get();
}
