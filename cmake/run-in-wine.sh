#!/bin/sh
# run-in-wine.sh FOLDER PROGRAM [ARGUMENT...]
# The folder keeps a Windows of our own. Nothing of it runs on after the program.
export WINEPREFIX="$1" WINEDEBUG=-all WINEDLLOVERRIDES="mscoree,mshtml="
shift
exec xvfb-run -a sh -c 'wine "$@"; code=$?; wineserver -k; exit $code' sh "$@"
