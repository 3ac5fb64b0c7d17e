// The users. In place of a password each record has a random token: its digest opens nothing.
#include "norvo/exchange/books/digest.h"
#include "norvo/exchange/books/tables.h"
#include "records/TBPU.h"

namespace norvo::books {

static void digest_of_password(JsonRow& out, const Exported<TBPU::Stored>& user)
{
    const auto field = TBPU::PUPW.in(user.source.bytes());
    out.dump_field_string(GetPassword({reinterpret_cast<const char*>(field.data()), field.size()}));
}

inline constexpr std::array<ExportColumn<TBPU::Stored>, 4> users {{
    {"@numrec", count},
    {"NickName", TBPU::PUUT},
    {"NomeCompleto", TBPU::PUUT},
    {"ParolaChiave", digest_of_password},
}};

void dump_TBPU(Export& run)
{
    run.table({.names = {"QX_Utenti", users},
                  .shown = "Utenti",
                  .companies = Companies::together,
                  .files = Files::one},
        [](Table& table) { table.each_record(TBPU::by_code, users); });
}

}
