/*
 * Turns a nation's number into its two-letter code and back, and translates numbers between two
 * lists. A number is the code's place in a string, counted from 1. Translation goes through the
 * code: the place in one list gives the letters, which are then looked up in the other. As numbers
 * are stored elsewhere, codes mustn't be moved or removed, and new ones belong at the end.
 */
#include "rules/nations.h"

#include <cstddef>

namespace rules {

static constexpr std::size_t letters = 2;
// A code and the blank behind it. Each line of the lists ends with a blank too, or all codes after
// it would be out of step.
static constexpr std::size_t step = letters + 1;

// In the order of each list.
static constexpr std::string_view today
    = "AF AX AL DZ AD AO AI AQ AG AN SA AR AM AW AC AU AT AZ BS BH BD BB BE BZ BJ BM "
      "BT BY MM BO BQ BA BW BR BN BG BF BI KH CM CA CV KY CZ CF EA TD CL CN CY VA CC "
      "CO KM CG CD CK KP KR CI CR HR CU DK DM DO EC EG AE ER EE ET FK FO FJ PH FI FR "
      "GA GM GE DE GH JM JP GI DJ JO GR GD GL GP GU GT GG GF GN GW GQ GY HT HM HN HK "
      "IN ID IR IQ IE IS IL IT JE KZ KE KG KI KW LA LS LV LB LR LY LI LT LU MO MK MG "
      "MW MV MY ML MT IM MP MA MH MQ MR MU YT EA MX FM MD MC MN ME MS MZ NA NR NP NI "
      "NE NG NU NF NO NC NZ NL OM PK PW PS PA PG PY PE PF PL PT PN PR QA GB RE RO RW "
      "RU EH BL KN LC MF PM VC SB SV WS AS SM SH ST SN RS SC SL SG SY SK SI SO GS ES "
      "LK US ZA SD SR SJ SE CH SZ TJ TW TZ TF TH TL TG TK TO TT TN TR TM TC TV UA UG "
      "HU UY UZ VU VE VI VG VN WF YE ZM ZW XK ";
static constexpr std::string_view earlier
    = "AF AX AL DZ AS AD AO AI AQ AG AN SA AR AM AW AU AT AZ BS BH BD BB BE BZ BJ BM "
      "BT BY BO BA BW BV BR IO BN BG BF BI KH CM CA CV KY CZ CF CX TD CL CN CY VA CC "
      "CO KM CG CD CK KP KR CI CR HR CU DK DM DO EC EG AE ER EE ET FO FK FJ PH FI FR "
      "GA GM GE DE GH JM JP GI DJ JO GR GD GL GP GU GT GG GN GW GQ GY GF HT HM HN HK "
      "IN ID IR IQ IE IS IL IT JE KZ KE KG KI KW LA LS LV LB LR LY LI LT LU MO MK MG "
      "MW MY MV ML MT IM MP MA MH MQ MR MU YT MX FM MD MN ME MS MZ MM NA NR NP NI NE "
      "NG NU NF NO NC NZ OM NL PK PW PS PA PG PY PE PN PF PL PT PR MC QA GB RE RO RW "
      "RU EH BL SH KN LC MF PM VC SB SV WS SM VA ST SN RS SC SL SG SY SK SI SO GS ES "
      "LK US ZA SD SR SJ SE CH SZ TJ TW TZ TF TH TL TG TK TO TT TN TR TM TC TV UA UG "
      "HU UM UY UZ VU VE VI VG VN WF YE ZM ZW ";

static std::string_view code_at(std::string_view list, int place)
{
    // Place 3 starts at 6. For 0 or less the unsigned offset wraps round, so the place itself has
    // to be tested as well.
    const std::size_t at = (static_cast<std::size_t>(place) - 1) * step;
    return place > 0 && at < list.size() ? list.substr(at, letters) : std::string_view();
}

// A code that a list has twice, as EA in today's and VA in the earlier one, is found at its first
// place. An empty code, which code_at gives for an unknown place, ends as 0.
static int place_of(std::string_view list, std::string_view code)
{
    for (std::size_t at = 0; code.size() == letters && at < list.size(); at += step)
        if (list.substr(at, letters) == code)
            return static_cast<int>(at / step) + 1;
    return 0;
}

std::string_view nation_code(int nation)
{
    return code_at(today, nation);
}

int nation_with_code(std::string_view code)
{
    // "USA" must be replaced before the search, which takes only two letters. Small letters aren't
    // found.
    return place_of(today, code == "EL" ? "GR" : code == "UK" ? "GB" : code == "USA" ? "US" : code);
}

// AD is 5 today and 6 there; AC, 15 today, gives 0.
int place_in_earlier_list(int nation)
{
    return place_of(earlier, nation_code(nation));
}

int nation_in_earlier_list(int place)
{
    return place_of(today, code_at(earlier, place));
}

}
