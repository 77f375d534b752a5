/*
 * Installs the counting vibrator as the game's vibrator service and hands the same object back
 * under its own type.
 */
#include "sandbox/phone/PhoneVibrator.h"

#include "engine/device/Service.h"
#include "sandbox/Sandbox.h"

namespace Sandbox
{

using Engine::Service, Engine::Vibrator;

static const Part vibrator([] { Service<Vibrator>::Install(std::make_shared<PhoneVibrator>()); });

// Throws std::bad_cast if some other vibrator has been installed since.
PhoneVibrator& PhoneVibrator::Installed() { return dynamic_cast<PhoneVibrator&>(Service<Vibrator>::Get()); }

}
