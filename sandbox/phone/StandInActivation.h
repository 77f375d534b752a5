#pragma once

#include <string>

namespace Sandbox
{

/// The next game in this process is opened by this link, as if the player had tapped it: ./play --link ADDRESS.
void OpenByLink(std::string url);

}
