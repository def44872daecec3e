-- The launch scene opens and its objects are awake.
open("launch")
waitFor("Start")
expectNoErrors()
