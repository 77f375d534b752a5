#pragma once

#include "engine/core/Describe.h"
#include "foundation/utility/SingletonScriptableBase.h"

/// The makers' pages to which the lobby leads: assets/OutsideLinks.json.
class OutsideLinks final : public Q7NModule::Utility::SingletonScriptableBase<OutsideLinks>
{
    DESCRIBE(OutsideLinks, void, facebookHost, facebookPageId, instagramUrl, SurveyUrl)

public:
    std::string GetPathUnderResourcesFolder() const override { return "OutsideLinks"; }

    /// The player comes back from it without being shown an advertisement.
    static void Open(const std::string& url);

    std::string facebookHost, facebookPageId, instagramUrl, SurveyUrl;
};
