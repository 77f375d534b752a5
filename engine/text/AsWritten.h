#pragma once

#include <string>

namespace Engine
{

/// A person's words as a part of a text: what looks like a tag in them shows as it was written.
///     nameText->SetText(AsWritten(player.Name));
std::string AsWritten(std::string_view words);

}
