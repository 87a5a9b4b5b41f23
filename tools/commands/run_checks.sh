#!/usr/bin/env bash
# run_checks.sh BUILD [NAME...]: runs the unit tests and plays the journeys of a build, all or those whose names
# contain one of the given ones, as many at a time as there are processors, and counts them.
# One process a journey: each is a game of its own, with its own data. The unit tests are dealt out to a few processes.
# Tests read English texts, whatever the machine speaks.
build=$1
shift
unset DISPLAY # no check opens a window, and without a desktop behind it the message bus would report a leak
export results=$(mktemp -d) build GTEST_TOTAL_SHARDS=8 GTEST_FILTER='*' LP_NUM_THREADS=2 LC_ALL=C.UTF-8
# To tell who still uses freed memory, each process keeps it: 256 MB by default, too much for a machine with 8 GB.
export ASAN_OPTIONS=quarantine_size_mb=32:$ASAN_OPTIONS
trap 'rm -rf "$results"' EXIT

run_one() {
	local name=${1//\//-} began=$SECONDS
	if [[ $1 != *.txt ]]; then
		GTEST_SHARD_INDEX=$1 "$build/unit_tests" --gtest_brief=1 >"$results/$name.unit" 2>&1 || {
			echo "Part $1 of the unit tests ended with status $?." # all that a killed process leaves
			touch "$results/$name.broke"
			grep -E -A12 '^error: |Failure$|^\[  FAILED  \]|Sanitizer|runtime error' "$results/$name.unit"
		}
	elif timeout --foreground 1500 "$build/kelvarin" --pictures "pictures/$(basename "$1" .txt)" --journey "$1" >"$results/$name.log" 2>&1; then
		touch "$results/$name.passed"
	else
		touch "$results/$name.failed"
		tail -n 40 "$results/$name.log"
	fi
	echo "$((SECONDS - began)) s $1" >>"$build/durations"
	[ -t 1 ] && printf '\rChecking: %d of %d\033[K' "$(wc -l <"$build/durations")" "$jobs"
	return 0
}
export -f run_one

# The longest journeys begin first, so that none is left alone at the end.
journeys=$(find tests/journeys -name '*.txt' -printf '%s %p\n' | sort -rn | cut -d' ' -f2-)
if [ $# -gt 0 ]; then
	fitting() { grep -iF -f <(printf '%s\n' "$@"); }
	journeys=$(fitting "$@" <<<"$journeys")
	GTEST_FILTER=$(env -u GTEST_TOTAL_SHARDS "$build/unit_tests" --gtest_list_tests | awk '/^[^ ]+\.( |$)/ { suite = $1 } /^  / { print suite $1 }' | fitting "$@" | paste -sd:)
fi
export jobs=$((GTEST_TOTAL_SHARDS + $(wc -w <<<"$journeys")))
: >"$build/durations"
printf '%s\n' $(seq 0 $((GTEST_TOTAL_SHARDS - 1))) $journeys | xargs -P "$(nproc)" -I{} bash -c 'run_one {}'
[ -t 1 ] && printf '\r\033[K'

count() { find "$results" -name "*.$1" | wc -l; }
unit_passed=$(sed -nE 's/^\[  PASSED  \] ([0-9]*) tests?\.$/\1/p' "$results"/*.unit | awk '{ all += $1 } END { print all + 0 }')
unit_failed=$(cat "$results"/*.unit | grep -cE '^\[  FAILED  \] .* ms\)$')
# A process that died names no failed test: that is one.
[ "$unit_failed" -ge "$(count broke)" ] || unit_failed=$(count broke)
passed=$((unit_passed + $(count passed)))
failed=$((unit_failed + $(count failed)))
echo "Unit tests: $unit_passed passed. Journeys: $(count passed) passed."
echo "$passed passed, $failed failed"
[ $failed = 0 ] && [ $passed -gt 0 ]
