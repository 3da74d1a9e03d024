#!/usr/bin/env bash
# Formats all C++ files; with --check it only tells which ones aren't formatted, and fails then.
set -euo pipefail
cd "$(dirname "$0")/.."
action=(-i)
[[ ${1:-} != --check ]] || action=(--dry-run --Werror)
find src tests benchmarks tools -name '*.h' -print0 -o -name '*.cpp' -print0 | xargs -0 -P "$(nproc)" -n 40 clang-format-19 "${action[@]}"
