#pragma once

#include "engine/core/Describe.h"

namespace Engine
{

/// The numbers are stored, and the names head the columns of the string tables.
NAMED_ENUM(DeviceLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English, Estonian,
           Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian,
           Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish,
           Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Hindi, Unknown)

/// Of a tag as systems write it ("ko", "es-MX", "zh_TW.UTF-8"), or of a language's own name here ("Korean").
DeviceLanguage LanguageOfTag(std::string_view tag);

/// The language to which the device is set: what the phone has said, else that of the user's environment.
DeviceLanguage SystemLanguage();
void SetSystemLanguage(DeviceLanguage language);

}
