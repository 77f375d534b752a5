#pragma once

#include <string_view>

namespace Sandbox
{

/// What the stand-in browser has to show below https://sandbox.invalid/pages/, in the language of the phone if it can.
struct WebPage
{
    std::string_view name, title, text;

    static const WebPage* At(std::string_view url); // null for any other address
};

}
