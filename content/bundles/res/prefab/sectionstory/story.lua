-- No section has a story yet. What is looked for here is missing, and the race begins at once.
Template "Empty" {}
