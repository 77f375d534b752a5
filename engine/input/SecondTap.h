#pragma once

namespace Engine
{

/// Who taps twice means what he has tapped. Where that is gone, what has come to light there takes no touch for a moment: call this as a
/// screen closes.
void ForgetSecondTap();

}
