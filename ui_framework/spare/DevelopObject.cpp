/*
 * Switches nodes off by build and cheat setting, either at each enabling or once at the start.
 */
#include "ui_framework/spare/DevelopObject.h"

#include "engine/scene/Node.h"
#include "foundation/utility/Define.h"
#include "foundation/utility/ProfileHooks.h"

REGISTER(CheatObject)
REGISTER(DevelopObject)

void CheatObject::OnEnabled()
{
    if (!ProfileHooks::IsEnableCheat()) GetNode().SetActive(false);
}

void DevelopObject::OnStarted()
{
    using Q7NModule::Utility::Define;
    // With type 5, an editor's build or enabled cheats will do; with 0 the node is always hidden.
    GetNode().SetActive((type & EDITOR && Define::IS_EDITOR) || (type & CHEAT && ProfileHooks::IsEnableCheat()) ||
                        (type & DEVELOP && !Define::IS_DEPLOY));
}
