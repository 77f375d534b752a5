#pragma once

namespace Q7NPlatform::BandChest
{

/// The event of the candy jars. The game ships without it; the sandbox and tests switch it on.
inline bool IsTeamCandyJarOn = false;

}
