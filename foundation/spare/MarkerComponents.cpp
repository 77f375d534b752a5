/*
 * Registers the three marker components with the engine's class descriptions.
 */
#include "foundation/spare/MarkerComponents.h"

namespace Q7NModule::Utility
{

REGISTER(CommentComponent)
REGISTER(ComponentChecker)
REGISTER(CustomMouse)

}
