/*
 * Hands the command line to norvo::run, whose result becomes the exit code.
 */
#include "norvo/shell/run.h"

int main(int argc, char** argv)
{
    return norvo::run(argc, argv);
}
