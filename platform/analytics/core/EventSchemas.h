/*
 * Describes the data of purchase and ad events as plain records, which travel to the senders
 * inside EventParameters. A purchase nests its product, and the product its definition and
 * metadata; these parts are optional, so test them before use. Each record lists its fields in
 * DESCRIBE_RECORD, so a new field belongs in both places.
 */
#pragma once

#include "engine/core/Describe.h"

namespace Q7NPlatform::AnalyticsBase
{

struct ProductDefinition
{
    DESCRIBE_RECORD(ProductDefinition, id)
    std::string id;
};

struct ProductMetadata
{
    DESCRIBE_RECORD(ProductMetadata, isoCurrencyCode, localizedPrice)
    std::string isoCurrencyCode, localizedPrice;
};

struct PurchaseProduct
{
    DESCRIBE_RECORD(PurchaseProduct, definition, metadata, transactionID, receipt, hasReceipt)
    std::optional<ProductDefinition> definition;
    std::optional<ProductMetadata> metadata;
    // This receipt is a text, unlike the Receipt record that stands beside the product in
    // PurchaseEventSchema.
    std::string transactionID, receipt;
    bool hasReceipt = false;
};

struct Receipt
{
    DESCRIBE_RECORD(Receipt, transactionId)
    std::string transactionId;
};

/// A purchase that has gone through.
struct PurchaseEventSchema
{
    DESCRIBE_RECORD(PurchaseEventSchema, product, receipt)
    std::optional<PurchaseProduct> product;
    // Its transactionId is a separate field from the product's transactionID, and nothing here
    // keeps the two equal.
    std::optional<Receipt> receipt;

    /// Throws std::bad_optional_access when a part of the product is missing.
    std::string ToString() const;
};

/// One ad that was seen, and what it brought in.
struct AdEventSchema
{
    DESCRIBE_RECORD(AdEventSchema, precisionType, adType, monetizationNetwork, mediationNetwork, eventRevenue, revenueCurrency, ad_status,
                    ad_unit_network_name, ad_unit_name, ad_unit_format, ad_unit_id, ad_unit_precision, ad_imp_id, creative_id, placement,
                    mediation, network_placement, imp_level_revenue, af_revenue, af_currency)
    static constexpr int PublisherProvided = 2; // the precision of a mere estimate, which is capped

    int precisionType = 0;
    std::string adType, monetizationNetwork;
    int mediationNetwork = 0;
    // Revenue as a number, while imp_level_revenue and af_revenue below hold text.
    double eventRevenue = 0;
    std::string revenueCurrency;
    std::string ad_status, ad_unit_network_name, ad_unit_name, ad_unit_format, ad_unit_id, ad_unit_precision, ad_imp_id, creative_id;
    std::string placement, mediation, network_placement, imp_level_revenue, af_revenue, af_currency;

    std::string ToString() const;
};

}
