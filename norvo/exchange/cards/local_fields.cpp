/*
 * Looks after the fields of a card that hold only in the archive where it is stored.
 * find_article() works out the number of a row's article from its code, forget_local() blanks the
 * local fields, and keep_local() fills them from the stored card.
 */
#include "norvo/exchange/cards/local_fields.h"

#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBRA.h"
#include "records/DBRC.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/DBRY.h"
#include "rules/evasion.h"

namespace norvo {

template <class Row>
static void find_article(std::span<std::byte> bytes, const auto& code, const auto& number)
{
    constexpr std::int32_t description = -1;
    RecordRef<Row> row(bytes);
    // A row without a code, or with one that stands for a description, gets -1 and no search is
    // made.
    const std::string article = row[code];
    const bool is_description = article.empty() || rules::is_description(article);
    row.set(number, is_description ? description : find_record(DBMG::by_code(article)).id);
}

void find_article(Code archive, std::span<std::byte> row)
{
    // The archive is that of the head, while the bytes are a row of it. Rows of other archives
    // stay as they are.
    switch (archive) {
    case DBMV::code:
        return find_article<DBRM::Stored>(row, DBRM::article, DBRM::article_id);
    case DBDF::code:
        return find_article<DBRI::Stored>(row, DBRI::article, DBRI::article_id);
    case DBOR::code:
        return find_article<DBRO::Stored>(row, DBRO::article, DBRO::article_id);
    case DBAQ::code:
        return find_article<DBRA::Stored>(row, DBRA::article, DBRA::article_id);
    case DBOF::code:
        return find_article<DBRY::Stored>(row, DBRY::article, DBRY::article_id);
    default:
        return;
    }
}

bool has_moved_asset(Code archive, ConstBytes row)
{
    return archive == DBRC::code && RecordView<DBRC::Stored>(row)[DBRC::entry] != 0;
}

void forget_local(Code archive, std::span<std::byte> came, ConstBytes blank)
{
    if (archive == DBRC::code)
        RecordRef<DBRC::Stored>(came).set(DBRC::entry, 0);
    for (const Field& field : database::find_archive(archive)->local)
        field.copy(blank, came);
}

void keep_local(Code archive, ConstBytes own, std::span<std::byte> came)
{
    // The entry is always the stored one, whatever came; the other local fields are taken over
    // only where they came blank.
    if (archive == DBRC::code)
        RecordRef<DBRC::Stored>(came).set(DBRC::entry, RecordView<DBRC::Stored>(own)[DBRC::entry]);
    for (const Field& field : database::find_archive(archive)->local)
        if (stored::is_blank(field, came))
            field.copy(own, came);
}

}
