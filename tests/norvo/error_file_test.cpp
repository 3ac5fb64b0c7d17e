/*
 * Checks what is left on disk after errors are put in an error file, and which words belong to an
 * error code or to an entry of a common list. The file is opened, filled and closed before it is
 * read back as bytes, because its lines end in a bare carriage return.
 */
#include "norvo/cards/common_lists.h"
#include "norvo/session/error_file.h"

#include "card_fixture.h"
#include "kt4/files/replace.h"

namespace norvo {

class Errors : public Cards {
protected:
    std::string path = scratch / "errori.txt";
};

TEST_F(Errors, leave_a_file_only_when_there_were_any)
{
    ErrorFile none = open_error_file(path);
    close_error_file(none);
    EXPECT_FALSE(std::filesystem::exists(path));

    ErrorFile some = open_error_file(path);
    EXPECT_GE(put_err_in_file(some, "riga 7"), 0);
    EXPECT_GE(put_generic_err(some, -4013, id("DBCF")), 0);
    EXPECT_GE(put_generic_err(some, -2018, id("DBCF")), 0);
    close_error_file(some);
    std::vector<std::byte> bytes;
    ASSERT_GE(read_file(path, bytes), 0);
    const std::string text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    // A line of the caller's own goes in unchanged; errors by number follow as lines that begin
    // with two slashes.
    EXPECT_TRUE(text.starts_with("riga 7\r// Archivio: DBCF errore = ")) << text;
    EXPECT_NE(text.find("\r// La partita IVA non è corretta. Se è di un altro paese comincia con la sua "
                        "sigla, come FR.\r"),
        text.npos)
        << text;
    EXPECT_TRUE(text.ends_with("// " + form_error_text(-2018) + "\r")) << text;
}

TEST_F(Errors, have_words_where_there_are_any)
{
    EXPECT_EQ(get_cm_error_message(code_missing_in(id("DBCF"))), "Codice non trovato archivio/tabella XXCF");
    EXPECT_EQ(get_cm_error_message(-4013), form_error_text(-4013));
    // A code without words gives an empty text.
    EXPECT_EQ(get_cm_error_message(-7002), "");
}

TEST_F(Errors, of_a_list_without_the_code)
{
    set_common_list(id("l_td"), {"FA Fattura", "DT Documento di trasporto"});
    // Small letters find the code too, and positions count from 1.
    EXPECT_EQ(from_code2tdref(id("l_td"), "dt"), 2);
    EXPECT_LT(from_code2tdref(id("l_td"), "XX"), 0);
    EXPECT_EQ(from_tdref2code(id("l_td"), 1), "FA");
    // The list has two entries, so position 3 gives two blanks, the width of a code.
    EXPECT_EQ(from_tdref2code(id("l_td"), 3), "  ");
}

}
