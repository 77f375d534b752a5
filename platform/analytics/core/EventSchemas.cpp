/*
 * Writes a purchase or an ad as one labelled text. The purchase needs its product with definition
 * and metadata, while the ad can be written with its fields still at their defaults.
 */
#include "platform/analytics/core/EventSchemas.h"

namespace Q7NPlatform::AnalyticsBase
{

std::string PurchaseEventSchema::ToString() const
{
    const PurchaseProduct& bought = product.value();
    return fmt::format("product :     definition :         id : {}    metadata :         isoCurrencyCode : {}        localizedPrice : {}"
                       "    transactionID : {}    receipt : {}",
                       bought.definition.value().id, bought.metadata.value().isoCurrencyCode, bought.metadata->localizedPrice,
                       bought.transactionID, bought.receipt);
}

std::string AdEventSchema::ToString() const
{
    // The placeholders are filled by position, so a label and its argument must be moved together.
    // The numeric fields, adType, monetizationNetwork and revenueCurrency are not written.
    return fmt::format("ad_unit_precision : {}ad_imp_id : {}ad_unit_name : {}ad_unit_id : {}creative_id : {}placement : {}"
                       "network_placement : {}ad_status : {}ad_unit_network_name : {}mediation : {}ad_unit_format : {}"
                       "imp_level_revenue : {}af_revenue : {}af_currency : {}",
                       ad_unit_precision, ad_imp_id, ad_unit_name, ad_unit_id, creative_id, placement, network_placement, ad_status,
                       ad_unit_network_name, mediation, ad_unit_format, imp_level_revenue, af_revenue, af_currency);
}

}
