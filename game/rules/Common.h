#pragma once

#include "match3/model/Common.h"

namespace Custom
{

using namespace Gildrake;

}
