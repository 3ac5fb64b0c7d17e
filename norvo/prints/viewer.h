// The viewer: a print on the screen, page by page, also while it is still being made. From it the print goes
// to paper or into a PDF, and a click on a code opens its card.
#pragma once

#include "kt4/printing/spool.h"

#include <functional>
#include <optional>
#include <string_view>

struct WMRecord;

namespace norvo {

// Its viewer opens with the first page, and keeps the keyboard until the print has ended.
Result viewer_destination(std::unique_ptr<printing::Destination>& destination);
void update_video_window(WMRecord* viewer);  // its print has ended; none changes nothing

Result OpenSpooledFile(const std::string& path);
void apri_stampa();  // asks for one

void close_viewers();
std::shared_ptr<printing::Spool> newest_viewed_print();  // none without a viewer
// The prints that have come to the screen since it was made.
class NewViewers {
public:
    NewViewers();
    bool close() const;  // whether there were any

private:
    std::size_t before;
};
// Until the person has closed the newest print: he may look at cards meanwhile. False when he closes the
// company or quits instead.
bool wait_for_reader();
// A question about the print that has just come to the screen, in its viewer's foot: the person reads first.
// Return takes the verb, or `leaving` where that is named; Escape is a no. None: the print went elsewhere,
// and nothing was asked.
std::optional<bool> ask_under_print(std::string_view question, std::string_view verb,
    const std::function<bool()>& is_over = {}, std::string_view leaving = {});
// The same of work that has time, and in a window of its own where the print went elsewhere.
bool work_is_agreed_under_print(
    std::string_view question, std::string_view verb, std::string_view leaving = {});

}
