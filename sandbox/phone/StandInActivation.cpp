/*
 * Keeps the link that OpenByLink was given last and hands it to the game through the activation
 * service; reading it does not use it up.
 */
#include "sandbox/phone/StandInActivation.h"

#include "engine/device/Activation.h"
#include "sandbox/Sandbox.h"

namespace Sandbox
{

namespace
{

std::string tappedLink;

class StandInActivation final : public Engine::Activation
{
    std::string Url() override { return tappedLink; }
};

const Part activationPart([] { Engine::Service<Engine::Activation>::Install(std::make_shared<StandInActivation>()); });

}

void OpenByLink(std::string url) { tappedLink = std::move(url); }

}
