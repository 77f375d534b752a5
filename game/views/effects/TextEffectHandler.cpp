/*
 * Registers the component that puts a word's picture on an effect.
 */
#include "game/views/effects/TextEffectHandler.h"

namespace Custom
{

REGISTER(TextEffectHandler)

}
