#pragma once

#include "engine/scene/Component.h"
#include "game/Prelude.h"

/// Marks a text that is the same in every language. A LocalizationText beside it is reported and taken away.
class NonLocalizingTarget final : public Component
{
    DESCRIBE(NonLocalizingTarget, Component)

protected:
    void OnCreated() override;
};
