/*
 * Finds tagged names and addresses in the notes of a customer's card and files each under its
 * slot. The reader splits the notes at the signs and hands each pair to put_special_field(), which
 * decides whether the tag counts.
 */
#include "norvo/partners/edi/special_fields.h"

#include "database/client.h"
#include "kt4/base/dds.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_record.h"
#include "records/DBCF.h"

#include <algorithm>

using norvo::SpecialFields;

void init_special_fields(SpecialFields& fields)
{
    fields = {};
}

void put_special_field(SpecialFields& fields, std::string_view tag, std::string_view text)
{
    // In the order of SpecialFields::Slot, since the index found here is the slot. Only the
    // beginning of a tag is compared, so blanks after it do no harm.
    static constexpr std::string_view tags[]
        = {"NABRAGSOCB", "NABINDIRB", "NADRAGSOCD", "NADINDIRD", "NAIRAGSOCI", "NAIINDIRI"};
    constexpr std::size_t longest = 128;
    for (std::size_t i = 0; i < std::size(tags); ++i) {
        if (!tag.starts_with(tags[i]))
            continue;
        // Cut and overwritten outside UTF-8, so that no multi-byte letter is split. "XY" put over
        // "ABCDEF" leaves "XYCDEF".
        const std::string stored = from_utf8(text).substr(0, longest);
        fields.texts[i] = to_utf8(from_utf8(fields.texts[i]).replace(0, stored.size(), stored));
        return;
    }
}

// Tags and texts alternate between the signs; what stands before the first one is a note like any other.
void get_special_fields_from_notes(std::string_view customer, SpecialFields& fields)
{
    init_special_fields(fields);
    Buffer stored;
    if (!ZRTRead_Notes2(DBCF::code, DBCF::by_code(customer).bytes(), stored).ok())
        return;
    const std::string notes = to_utf8(norvo::fixed::in_one_line(std::string(dds_text(stored))));
    // In `#NABRAGSOCB#Name#NABINDIRB#Address`, `at` is 0, `middle` 11 and `end` 16; the sign at 16
    // then opens the next pair.
    for (std::size_t at = notes.find('#'); at != notes.npos;) {
        const std::size_t middle = std::min(notes.find('#', at + 1), notes.size());
        const std::size_t end = std::min(notes.find('#', middle + 1), notes.size());
        const std::string_view text
            = std::string_view(notes).substr(std::min(middle + 1, notes.size()), end - middle - 1);
        if (middle < notes.size() && !text.empty())
            put_special_field(fields, std::string_view(notes).substr(at + 1, middle - at - 1), text);
        at = end < notes.size() ? end : notes.npos;
    }
}
