#include "engine/core/Precompiled.h"
