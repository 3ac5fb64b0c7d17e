/*
 * Both menu lines show a message built around the fixed refusal of transfers. They open no file
 * and change nothing; they differ just in the text that they say.
 */
#include "norvo/partners/distributor/delivery_notes.h"

#include "common/partners.h"
#include "norvo/partners/distributor/order_files.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

using namespace norvo;

static void say(const std::string& outcome)
{
    say_outcome(outcome + "\n" + failure_in_words(refusal::no_distributor_transfer));
}

void do_receive_kolbrand_ddt()
{
    say(distributor::said_of_answers());
}

void cdep_do_receive_kolbrand_ddt()
{
    say(MGetString(text_id::HARD, {std::to_string(refusal::no_distributor_transfer)}));
}
