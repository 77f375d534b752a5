#include "ui_framework/makers/DevelopObject.h"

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
    const bool isForTesters = type & (EDITOR | CHEAT), isForMakers = type & DEVELOP;
    GetNode().SetActive((isForTesters && ProfileHooks::IsEnableCheat()) || (isForMakers && !Q7NModule::Utility::Define::IS_DEPLOY));
}
