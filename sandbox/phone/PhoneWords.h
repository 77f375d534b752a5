#pragma once

#include <string>
#include <string_view>

namespace Sandbox
{

/// What the phone itself and its apps say, in the language to which the phone is set: the English words, or what they are there. The game's
/// own texts are in assets/Localization/, which it has not read yet when the phone's first question comes.
std::string Spoken(std::string_view english);
std::string Spoken(std::string_view english, std::string_view name); // which takes the place of their {}

}
