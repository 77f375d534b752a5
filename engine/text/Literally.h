#pragma once

#include <string>
#include <string_view>

namespace Engine
{

/// A person's words, for a Text: what looks like a tag in them shows as it was typed. They may stand inside a sentence of ours.
///     label.SetText(Literally(message));
std::string Literally(std::string_view words);

}
