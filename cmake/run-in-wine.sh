#!/bin/sh
# Runs a Windows program: run-in-wine.sh FOLDER PROGRAM [ARGUMENT...]
# The folder holds a Windows system for this project alone. It is ended with the program.
# Two of Wine's libraries are left out, as it would else offer to install .NET and a browser, and wait for an answer.
export WINEPREFIX="$1" WINEDEBUG=-all WINEDLLOVERRIDES="mscoree,mshtml="
shift
exec xvfb-run -a sh -c 'wine "$@"; code=$?; wineserver -k; exit $code' sh "$@"
