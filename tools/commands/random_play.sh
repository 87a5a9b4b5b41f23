#!/usr/bin/env bash
# random_play.sh BUILD FIRST LAST [FRAMES]: random play (tools/run/random_play.cpp) with each seed from FIRST to LAST,
# JOBS at a time. The seed also decides who plays, on what, and when. What a seed that fails has left, its log and
# the journey that replays it, stays in BUILD/random/SEED.
export build=$1 frames=${4:-60000} LP_NUM_THREADS=1

play_seed() {
	local seed=$1 folder=$build/random/$1
	local accounts=(new captain veteran) platforms=(desktop desktop desktop phone) languages=(Eng Kor Deu Rus Jpn ChnT Eng)
	local screens=(1280x720 1280x720 1280x720 2400x1080 1024x768) day
	day=$(date -u -d "2026-04-20 +$((seed * 7919 % 2000)) hours" +%FT%R)
	mkdir -p "$folder"
	printf '%s\n' "start account=${accounts[seed % 3]} platform=${platforms[seed % 4]} screen=${screens[seed % 5]} \
language=${languages[seed % 7]} time=$day seed=$seed board=open" "random $frames $seed" >"$folder/journey.txt"
	if "$build/kelvarin" --pictures "$folder" --journey "$folder/journey.txt" >"$folder/report" 2>"$folder/log"; then
		rm "$folder"/{journey.txt,replay.txt,log}
	else
		echo "Seed $seed: $(grep -m1 -A12 -E '^[^ ]*journey.txt:|^the game and|^as it closed|Sanitizer|runtime error' "$folder/log" || echo it crashed)"
		return 1
	fi
}
export -f play_seed

seq "$2" "$3" | xargs -P "${JOBS:-$(nproc)}" -I{} bash -c 'play_seed {}'
failed=$?

reports=$(seq -f "$build/random/%.0f/report" "$2" "$3")
names() { sed -n "s/^$1 ([0-9]*): //p" $reports | tr ' ' '\n' | sort -u; }
echo "Frames played: $(awk '/^Frames played/ { all += $3 } END { print all + 0 }' $reports)"
echo "Windows reached:" $(names 'Windows reached')
echo "Popups not reached:" $(comm -23 <(names 'Popups not reached') <(names 'Windows reached'))
echo "Writes made:" $(names 'Writes made')
exit $failed
