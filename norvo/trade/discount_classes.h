// What a customer or supplier has agreed with the company: the discounts and net prices of his class, or of
// his group's, and framework agreements.
#pragma once

#include "database/client.h"
#include "database/records.h"
#include "records/DBRL.h"
#include "rules/discount_class.h"

#include <string>
#include <string_view>

// The discount or the net price that an article has in a partner's class, or in a class by its number. They
// answer the kind, 0 to 2: nothing, an expression, a net price.
int getclasco(std::string_view article, std::string& expression, LIEUVal net_price, std::string_view partner);
int get_sconto_from_righecs(
    std::string_view article, std::string& expression, LIEUVal net_price, std::int32_t discount_class);
// The record of the class; -1 for a blank group.
Result find_gruppo_in_clasco(std::string_view group, RecordBytes record);
// The new net price of the article in the partner's class, where that has a row with a price for it; else -1.
Result update_clasco(std::string_view article, const rules::LireEuro& net_price, std::string_view partner);

// What a row of a class speaks of, in words. The texts that the caller knows already needn't be looked up.
struct ClassRowTexts {
    std::string_view partner = {};
    std::string_view category = {};
    std::string_view article = {};
};
std::string get_fill_rlcd(std::string_view partner, std::string_view category, std::string_view article,
    const ClassRowTexts& known = {});
std::string subject_of(RecordView<DBRL::Stored> row);  // the same, all looked up; UTF-8

// 0, -2289 outside its time, -4028 when it is another's. Sales compare the customer.
enum class AgreementSide { sale, purchase };
Result xx_check_xxgs(std::string_view agreement, DayNumber date, std::string_view partner, AgreementSide side,
    std::string* group = nullptr);

// The n-th row of a card, from 1; answers the row's own record, 0 when there are no more.
std::int32_t ZRTGetNthDetailData(Code rows, std::int32_t card, int n, RecordBytes record);
