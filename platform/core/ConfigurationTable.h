/*
 * Holds the build's settings as one flat record of strings and a store type, described by field
 * name.
 */
#pragma once

#include "platform/core/StoreType.h"

namespace Q7NPlatform::Core
{

/// What assets/q7nplatform.configuration.json says of this build.
struct ConfigurationTable
{
    std::string appname, flurrykey, helpshift_apikey, admob_appid, auto_campaign_mgr, team, kochava_appid, storekey, pubid;
    std::string helpshift_domain, googleplaygames_key, facebook_secret, fabrickey, bundle;
    // The strings start empty by themselves; a default-initialised enum would hold no defined
    // value.
    StoreType storeType = StoreType::None;
    std::string facebook_appid, facebook_clienttoken, helpshift_appid, appsflyer_appid, backtrace_address, vungle_appid;
    std::string appsflyer_sdk_token;

    // Repeats each field above; a new one has to be added in both places.
    DESCRIBE_RECORD(ConfigurationTable, appname, flurrykey, helpshift_apikey, admob_appid, auto_campaign_mgr, team, kochava_appid, storekey,
                    pubid, helpshift_domain, googleplaygames_key, facebook_secret, fabrickey, bundle, storeType, facebook_appid,
                    facebook_clienttoken, helpshift_appid, appsflyer_appid, backtrace_address, vungle_appid, appsflyer_sdk_token)
};

}
