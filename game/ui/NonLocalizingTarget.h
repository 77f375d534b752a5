#pragma once

#include "engine/scene/Component.h"

/// Marks a text that is the same in every language. A LocalizationText beside it is reported and taken away.
class NonLocalizingTarget final : public Engine::Component
{
    DESCRIBE(NonLocalizingTarget, Engine::Component)

protected:
    void OnCreated() override;
};
