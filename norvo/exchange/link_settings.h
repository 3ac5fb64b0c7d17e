// What a firm has agreed with the servers that it exchanges files with: its branch's or partner's, and that
// of a supplier's service. 37 lines of text, kept in "xqvl.cnf" of the program's folder, which only its user
// may read: there are passwords in it.
#pragma once

#include "kt4/base/error.h"
#include "kt4/files/path.h"

#include <array>
#include <string>
#include <string_view>

namespace norvo {

class LinkSettings {
public:
    enum Line : std::size_t {
        service_kind,  // 1 files in a folder, 2 FTP, else HTTP
        connection_time,
        download_channel = 5,  // 1 FTP, 2 HTTP, 4 a file that the user chooses
        order_way,             // 1 a file alone, 2 FTP, else HTTP
        creates_categories,    // 1 = yes
        category_group,
        creates_producers,  // 1 = yes
        producer_prefix,
        customer_code,
        access_code,
        ftp_host,
        ftp_user,
        ftp_password,
        ftp_folder,
        model_article,
        supplier,
        supplier_place,  // of an article: 1 to 3
        http_host,
        http_user,
        http_password,
        availability_path,
        exchange_host = 25,
        exchange_user,
        exchange_password,
        exchange_folder,  // stands before the paths there as it is: "sede/"
        exchange_mode,    // see ExchangeMode
        upload_time,      // each as 1400; in mode `cyclic` the interval
        download_time,
        import_time,
        second_upload_time,
        second_download_time,
        second_import_time,
        fetched_files,  // a character so many places after 0
    };
    static constexpr std::size_t count = 37;
    static constexpr std::size_t width = 50;

    std::string text(Line line) const;  // in UTF-8
    void set(Line line, std::string_view text);
    char digit(Line line) const;  // its first character; a blank without one
    void set_digit(Line line, char digit) { lines[line].assign(1, digit); }
    int fetched() const;  // the bits of exchange_files
    bool gets_cards() const { return !text(exchange_host).empty() && fetched() != 0; }  // of another branch

    std::array<std::string, count> lines;  // in the program's characters, without blanks at their end
    bool operator==(const LinkSettings&) const = default;
};

namespace exchange_mode {
inline constexpr char none = '1';
inline constexpr char upload = '2';
inline constexpr char download = '4';
inline constexpr char both = '8';
inline constexpr char cyclic = '@';
}

LinkSettings fill_default_datixqvl();

// From that file, else from the one of its name among the person's settings. 1 = it ends early, and the rest
// is blank; file_error::not_found also for one that is too short to be whole.
Result read_datixqvl(const FileSpec& file, LinkSettings& settings);
// Into that file when there is one, else among the person's settings.
Result write_datixqvl(const FileSpec& file, const LinkSettings& settings);

// Those in force. Read at the first call; who has none yet gets the usual ones, and what can't be used is put
// away into "Old".
const LinkSettings& dati_conf_qvlk();
Result keep_link_settings(const LinkSettings& settings);

// They belong to the computer, but the folder on the exchange's server holds the files of one archive: the
// one that was open when it was set up. Another one leaves them alone.
std::string exchanged_archive();  // its path; empty while none is known
bool exchanges_open_archive();    // also while none is known
Result exchange_open_archive();   // from now on; one of the same origin hands all over to it

// Another archive was made of a copy of that one. Once it is open it goes on in its place: by itself where
// that one is damaged or gone, else when somebody wants it. He is asked once.
bool is_copy_of_exchanged(const std::string& archive);  // which isn't open
bool exchanged_archive_is_lost();
bool open_archive_may_exchange();
Result leave_exchange_as_it_is();

}
