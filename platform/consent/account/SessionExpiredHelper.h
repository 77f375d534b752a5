#pragma once

#include "engine/core/Event.h"
#include "platform/consent/ModalRoot.h"

namespace Q7NModule::VQConsent
{

struct SessionExpiredHelper
{
    /// Tells the player that his session has ended. The one way out is its button, which ends this and then quits the game.
    /// False, with the screen free, when the popup cannot be shown.
    static Engine::Task<bool> Show();
};

class SessionExpiredQuitPopup final : public Engine::Component
{
    DESCRIBE(SessionExpiredQuitPopup, Engine::Component, OnClickOkButton)

public:
    Engine::Event<> OnDidClickOk;
    void OnClickOkButton();
};

class SessionExpiredRootPopup final : public ModalRoot
{
    DESCRIBE(SessionExpiredRootPopup, ModalRoot)

public:
    static Engine::Ref<SessionExpiredRootPopup> Instantiate();
    Engine::Task<bool> ShowQuitPopup(); // ends with its button

private:
    Engine::Completion<bool> clicked{*this};
};

}
