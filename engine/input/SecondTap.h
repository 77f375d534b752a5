#pragma once

#include "engine/core/Vector.h"

namespace Engine
{

/// Who taps twice means what he has tapped the first time: whether that was only just now, and about there.
bool IsSecondTap(Vector2 screen);

/// What he has tapped is gone. What has come to light in its place takes no touch for a moment: call this as a screen closes.
void ForgetSecondTap();

}
