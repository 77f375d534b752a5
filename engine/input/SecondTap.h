#pragma once

#include "engine/scene/Node.h"

namespace Engine
{

/// Who taps twice means what he has tapped the first time: whether that was only just now, and about there.
bool IsSecondTap(Vector2 screen);

/// Call this as a screen closes. If it is what he has tapped, whatever comes to light in that place takes no touch for a moment.
void ForgetSecondTap(const Node& closing);

}
