/*
 * Acts once, on creation: a LocalizationText found then is logged with the node's name, so that it
 * can be traced, and destroyed; one added later stays.
 */
#include "game/ui/spare/NonLocalizingTarget.h"

#include "engine/scene/Node.h"
#include "foundation/localization/LocalizedComponents.h"
#include "game/analytics/LogHelper.h"

REGISTER(NonLocalizingTarget)

void NonLocalizingTarget::OnCreated()
{
    auto* const localized = GetNode().Get<Q7NModule::Localization::LocalizationText>();
    if (!localized) return;
    LogHelper::SendAssertLog("NonLocalizingTarget.Awake",
                             "Used component 'LocalizationText' with 'NonLocalizingTarget' on " + GetNode().Name());
    localized->Destroy();
}
