/*
 * Turns the build's TAVU_SOURCE and TAVU_DATA into strings at run time.
 */
#include "support/Places.h"

QString places::source()
{
    return TAVU_SOURCE;
}

QString places::data()
{
    return TAVU_DATA;
}

QString places::assets()
{
    return data() + "/assets";
}
