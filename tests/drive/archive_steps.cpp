// Steps that work on a story's archives outside its program.
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

namespace drive {

// The archive has to be in place before the program starts, because plant answers the name in
// capitals that the program gets as its argument.
static void begin_in(Story& story, const Line& line)
{
    story.start({Archives(story.home).plant(line.rest)}, false);
}

// Steps on a whole archive take the rest of the line as its name. Those with "in" find the archive
// in the label, and the record or new name in the value. What "hold" loads stays loaded until
// "release".
static const Steps steps {
    {"begin in", begin_in},
    {"seed", [](Story& story, const Line& line) { story.archives.plant(line.rest); }},
    {"hold", [](Story& story, const Line& line) { story.archives.hold(line.rest); }},
    {"release", [](Story& story, const Line&) { story.archives.release(); }},
    {"damage", [](Story& story, const Line& line) { story.archives.damage(line.rest); }},
    {"damage first page of",
        [](Story& story, const Line& line) { story.archives.damage_first_page(line.rest); }},
    {"damage in",
        [](Story& story, const Line& line) { story.archives.damage_record(line.label, line.value); }},
    {"second company in",
        [](Story& story, const Line& line) { story.archives.add_company(line.label, line.value); }},
    {"second warehouse in",
        [](Story& story, const Line& line) { story.archives.add_warehouse(line.label, line.value); }},
    {"previous year open in",
        [](Story& story, const Line& line) { story.archives.open_previous_year(line.rest); }},
};

}
