/*
 * Turns typed codes into EAN-13 and proposes codes for a new article from running numbers. A
 * number is made into a code, the code is looked up by its key, and the number goes up until a
 * code is free or its digits run out. The proposals are kept beside the card, which is how a later
 * step tells one that still stands from a code that somebody typed. propose() comes first,
 * keep_free() before the save, and count() within it moves the counters on.
 */
#include "norvo/warehouse/article_codes.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/card.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "rules/article_code.h"

namespace norvo {

std::int32_t as_ean13(FormValues& values, FieldId code, const Bit<SYST::Stored>& option)
{
    if (!company_status()[option] || values.blank(code))
        return 0;
    // The code is rewritten in the field's own bytes, so a field that is given here needs room for
    // 16 characters. show() then brings the new text to the screen.
    const std::span<char, 16> letters(reinterpret_cast<char*>(values.value(code).data()), 16);
    if (normalcode_if_is_number(letters) < 0)
        return refusal::number_needed;
    values.show(code);
    return 0;
}

void ean13_rules(Rules& r)
{
    for (const auto& [field, option] :
        {std::pair(DBMG::MGCD, SYST::article_code_is_ean13), std::pair(DBMG::barcode, SYST::barcode_is_ean13),
            std::pair(DBMG::alternative_code, SYST::other_code_is_ean13)})
        r.changed(field,
            [field = field, option = option](CardLogic& card) { return as_ean13(card, field, option); });
}

// ---- Proposals

static constexpr struct {
    // The rows stand in the order of Which, which is the index into them and into proposals.
    TypedField<DBMG::Stored, std::string> field;
    TypedKey<DBMG::Stored, std::string> key;
} proposed[] = {
    {DBMG::MGCD, DBMG::by_code},
    {DBMG::barcode, DBMG::by_barcode},
    {DBMG::service_code, DBMG::by_service_code},
};

// article_code_of cuts this to three, so without a producer's reference such a code begins with
// 000.
static constexpr std::string_view no_prefix = "0000";

static std::string cut_or_filled(std::string text, std::size_t length, char filling = ' ')
{
    text.resize(length, filling);
    return text;
}

// Empty when the number has more digits.
static std::string numbered(const std::string& start, std::int32_t number, std::size_t digits)
{
    const std::string figures = std::to_string(number);
    return figures.size() > digits ? "" : start + with_zeros(figures, digits);
}

static std::string with_check_digit(const std::string& twelve)
{
    // Empty has to stay empty: first_free takes it as the sign that the digits have run out.
    return twelve.empty() ? twelve : twelve + ean13cksm(twelve);
}

// It begins with three letters of the producer's reference, and with the category, where the firm wants that.
// Capitals, as whoever types the code has them.
static std::string article_code_of(std::int32_t number, std::string_view producer, std::string_view category)
{
    // Cut before it goes back to UTF-8, so that no accented letter is split. Number 42 of producer
    // "abcd" in category "VI" gives a reseller ABC, VI with two blanks, and 00042; by producer it
    // is ABC0000042, otherwise 000042.
    const std::string start = to_utf8(cut_or_filled(to_capitals(from_utf8(producer)), 3));
    if (is_on(program_option::reseller))
        return numbered(start + cut_or_filled(std::string(category), 4), number, 5);
    if (is_on(program_option::codes_by_producer))
        return numbered(start, number, 7);
    return numbered("", number, 6);
}

template <class CodeOf>
static std::string first_free(
    std::int32_t& number, const TypedKey<DBMG::Stored, std::string>& key, const CodeOf& code_of)
{
    std::string code = code_of(number);
    // This comes to an end because a number with too many digits gives an empty code. The caller's
    // number is left at the code that was found.
    while (!code.empty() && has_record(key(code)))
        code = code_of(++number);
    return code;
}

std::string free_article_code(std::int32_t& number, std::string_view producer, std::string_view category)
{
    const auto code_of = [&](std::int32_t one) { return article_code_of(one, producer, category); };
    // The list copies the number before the loop changes it. With six digits a counter at 1000000
    // gives nothing, so the search starts again behind the count of articles, and at last from 1.
    for (const std::int32_t first : {number, get_num_in_file(DBMG::code) + 1, 1}) {
        number = first;
        if (std::string code = first_free(number, DBMG::by_code, code_of); !code.empty())
            return code;
    }
    return {};
}

std::string ArticleCodes::code_of(Which which, std::int32_t number) const
{
    // Nine places of prefix and three of number, so 999 is the last one; number 7 ends in 007
    // before the check digit. The service code has eleven digits behind its 2.
    if (which == barcode)
        return with_check_digit(
            numbered(cut_or_filled(company_status()[SYST::barcode_prefix], 9, '0'), number, 3));
    return with_check_digit(numbered("2", number, 11));
}

void ArticleCodes::propose(Which which, std::int32_t first)
{
    Proposal next {first, {}};
    next.code = which == article_code ? free_article_code(next.number, prefix, card[DBMG::category])
                                      : first_free(next.number, proposed[which].key,
                                          [&](std::int32_t number) { return code_of(which, number); });
    // Number 0 makes stands() and count() pass over a counter that has run out. The field on the
    // card is emptied with it.
    proposals[which] = next.code.empty() ? Proposal() : next;
    card.set(proposed[which].field, next.code);
    if (next.code.empty() && card.window)
        formalert(refusal::codes_used_up);
}

void ArticleCodes::propose()
{
    const auto status = company_status();
    // The card before may have left its producer's prefix here.
    prefix = no_prefix;
    if (status[SYST::automatic_article_codes]) {
        ignore(ZRTUpdate_Local_CmmnData(zrt_udp.common), "codes in use are passed over");
        propose(article_code, get_current_hULMG() + 1);
        proponi_default_mgcode();
    }
    if (status[SYST::automatic_barcodes])
        propose(barcode, status[SYST::last_barcode] + 1);
    if (is_on(program_option::supplier_service))
        propose(service_code, status[SYST::last_service_code] + 1);
}

bool ArticleCodes::stands(Which which) const
{
    // A code that was typed over the proposal differs from it, and is then left alone by the steps
    // that propose again.
    return proposals[which].number != 0 && card[proposed[which].field] == proposals[which].code;
}

void ArticleCodes::orvo_upd_default_mgcode()
{
    // It begins at its own number, so a new category or prefix changes the front of the code and
    // keeps the number if that is free.
    if (stands(article_code))
        propose(article_code, proposals[article_code].number);
}

void ArticleCodes::proponi_default_mgcode()
{
    const auto producer = find_record(DBCF::by_code(card[DBMG::producer]));
    // An unknown producer leaves the prefix as it was; one with a blank reference brings back
    // no_prefix.
    if (!producer)
        return;
    prefix = producer.blank(DBCF::CFRI) ? std::string(no_prefix) : producer[DBCF::CFRI];
    orvo_upd_default_mgcode();
}

void ArticleCodes::keep_free()
{
    for (const Which which : {article_code, barcode, service_code})
        if (stands(which))
            propose(which, proposals[which].number);
}

Result ArticleCodes::count()
{
    constexpr int of_articles = -1;
    if (const std::int32_t number = proposals[article_code].number)
        if (const Result taken = ZRTUpdateULXX(number, of_articles); !taken.ok())
            return taken;
    if (proposals[barcode].number == 0 && proposals[service_code].number == 0)
        return 0;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    // The larger number wins, so a counter doesn't go back: at 120, a proposal of 118 leaves 120.
    // A proposal that wasn't made counts as 0 and changes nothing.
    auto status = company_status();
    status.set(SYST::last_barcode, std::max(status[SYST::last_barcode], proposals[barcode].number));
    status.set(
        SYST::last_service_code, std::max(status[SYST::last_service_code], proposals[service_code].number));
    return ZRTWrite_Systatus(zrt_udp.status);
}

}
